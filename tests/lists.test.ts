import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { GU, LIN, openTown } from './browser'

let town: Awaited<ReturnType<typeof openTown>>
let lin: Page
let gu: Page
beforeAll(async () => {
  town = await openTown()
  lin = await town.phoneOf(LIN, 'a')
  gu = await town.phoneOf(GU, 'b')
})
afterAll(() => town.close())

/** What stands in the list, from the top. */
const titles = () => lin.locator('.page:not([inert]) .conversation .title').allInnerTexts()
const row = (name: string, phone = lin) =>
  phone.locator(`.page:not([inert]) .conversation:has(.title:text-is("${name}"))`)
const badge = (name: string) => row(name).locator('.badge')
const tabBadge = () => lin.getByRole('button', { name: /聊天$/ }).innerText()

async function choose(name: string, action: string) {
  await row(name).click({ button: 'right' })
  await lin.getByRole('menuitem', { name: action, exact: true }).click()
}

it('pins, mutes, marks and deletes conversations, and keeps it so after a reload', async () => {
  await row('苏禾').waitFor()
  const before = await titles()

  await choose('苏禾', '置顶')
  await expect.poll(titles).toEqual(['苏禾', ...before.filter((name) => name !== '苏禾')])

  expect(await tabBadge()).toMatch(/^5\n/)
  await choose('周末徒步小队', '静音')
  await row('周末徒步小队').getByRole('img', { name: '已静音' }).waitFor()
  await expect.poll(tabBadge).toMatch(/^2\n/)

  await choose('顾南', '标记为已读')
  await badge('顾南').waitFor({ state: 'detached' })
  await choose('王大勇', '标记为未读')
  await expect.poll(() => badge('王大勇').innerText()).toBe('1')

  await choose('陈一舟', '删除会话')
  await expect.poll(titles).not.toContain('陈一舟')

  const after = await titles()
  await lin.reload()
  await row('王大勇').waitFor()
  await expect.poll(tabBadge).toMatch(/^1\n/)
  expect(await titles()).toEqual(after)
})

it('starts a group from picked friends, also when the network was away', async () => {
  await lin.getByRole('button', { name: '更多' }).click()
  await lin.getByRole('menuitem', { name: '发起群聊' }).click()
  for (const name of ['顾南', '苏禾']) await lin.getByRole('checkbox', { name }).check()
  await lin.context().setOffline(true)
  await lin.getByRole('button', { name: '完成 (2)' }).click()
  await lin.getByText('群聊创建失败').waitFor()
  await lin.context().setOffline(false)
  await lin.getByRole('button', { name: '重试' }).click()
  await lin.getByRole('heading', { name: '林晓雨、顾南、苏禾' }).waitFor()
  await row('林晓雨、顾南、苏禾', gu).waitFor()
})

it('drops a notice in for a message only where it is not seen to come', async () => {
  const write = async (words: string) => {
    await gu.getByRole('textbox').fill(words)
    await gu.getByRole('button', { name: '发送' }).click()
  }
  await lin.getByRole('button', { name: '返回' }).click()
  await row('林晓雨', gu).click()
  await write('看到了吗')
  await row('顾南').getByText('看到了吗').waitFor()
  await lin.getByRole('button', { name: '我的' }).click()
  await write('还在吗')
  await lin.getByRole('button', { name: /还在吗/ }).waitFor()
  expect(await lin.getByRole('button', { name: /看到了吗/ }).count()).toBe(0)
})
