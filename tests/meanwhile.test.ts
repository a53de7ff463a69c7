import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { at, said, tap, top } from './browser'
import { named, open, shows, write } from './chatSteps'
import { it } from './it'

// One thing in the middle of another.

const GROUP = '周末徒步小队'
const question = (phone: Page) => phone.getByRole('dialog').filter({ visible: true })

/** Somebody writes, and the notice is tapped wherever the other one is. */
async function callOver(writer: Page, reader: Page, words: string) {
  await write(writer, words)
  await reader.getByRole('button', { name: new RegExp(`新消息来了.*${words}`) }).click()
  await shows(reader, words)
}

it('leaves a question and ticks with their page when a notice leads away from it', async ({ lin, gu }) => {
  await open(gu, '林晓雨')
  await open(lin, GROUP)
  await tap(lin, '聊天信息')
  await top(lin).getByText('清空群聊天记录').click()
  await question(lin).waitFor()
  await callOver(gu, lin, '在吗')
  await question(lin).waitFor({ state: 'hidden' })
  await lin.goBack()
  await tap(lin, '取消')

  await tap(lin, '邀请好友')
  await named(lin, '王大勇').click()
  await callOver(gu, lin, '还有一件事')
  await tap(lin, '聊天信息')
  await tap(lin, '发起群聊')
  await named(lin, '叶老师').click()
  await tap(lin, '完成 (1)')
  await lin.goBack()
})

it('closes a form that was sent, also when its answer finds another page on top', async ({ lin, gu }) => {
  await open(gu, '林晓雨')
  await tap(lin, /动态$/)
  await tap(lin, '发表动态')
  await top(lin).getByPlaceholder('这一刻的想法...').fill('山里下雪了')
  let answer = () => {}
  const isHeld = new Promise<void>((held) =>
    lin.route('**/moment/publish', async (route) => {
      held()
      await new Promise<void>((done) => (answer = done))
      await route.continue()
    }),
  )
  await tap(lin, '发布')
  await isHeld
  await callOver(gu, lin, '快来看')
  answer()
  await said(lin, '发布成功')
  await lin.goBack()
  await at(lin, 'moments/Moments')
  expect(await top(lin).getByText('山里下雪了').count()).toBe(1)
})
