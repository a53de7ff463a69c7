import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { at, go, plugIn, said, tap, top, unplug } from './browser'
import { chat, field, named, shows, write } from './chatSteps'
import { it } from './it'

const enter = async (phone: Page) => {
  await named(phone, 'Corvane聊天室1').click()
  await field(phone).waitFor()
}

it('lets two people talk in a room under their names, one of whom opened it offline', async ({
  zhou,
  su,
}) => {
  for (const phone of [zhou, su]) {
    await go(phone, 'discovery/ChatroomListPage')
    await named(phone, 'Corvane聊天室1').waitFor()
  }
  await enter(zhou)
  await shows(zhou, '刚收工，还没吃')
  // The page of the chat is there already.
  await enter(su)
  await tap(su, '返回')
  await at(su, 'discovery/ChatroomListPage')

  await write(zhou, '有人吗')
  await shows(zhou, '有人吗')
  await unplug(su)
  await enter(su)
  await top(su).getByText('Corvane聊天室1').waitFor()
  await write(su, '我在')
  await plugIn(su)
  await shows(zhou, '我在')
  await chat(zhou).getByText('苏禾', { exact: true }).waitFor()
  await shows(su, '有人吗')
  await chat(su).getByText('周子墨', { exact: true }).last().waitFor()
  await tap(su, '聊天信息')
  await said(su, '暂不支持该会话类型')
  expect(await chat(su).getByText('我在', { exact: true }).count()).toBe(1)
})
