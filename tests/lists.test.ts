import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { signIn } from '../server/testClient'
import { cuttableLine, go, GU, LIN, plugIn, top, unplug } from './browser'
import { ownClient } from './chatSteps'
import { it } from './it'

const row = (phone: Page, name: string) => top(phone).locator(`.conversation:has(.title:text-is("${name}"))`)

it('pins, mutes, marks and deletes conversations, and keeps it so after a reload', async ({ lin }) => {
  /** What stands in the list, from the top. */
  const titles = () => top(lin).locator('.conversation .title').allInnerTexts()
  const badge = (name: string) => row(lin, name).locator('.badge')
  const tabBadge = () => lin.getByRole('button', { name: /聊天$/ }).innerText()
  async function choose(name: string, action: string) {
    await row(lin, name).click({ button: 'right' })
    await lin.getByRole('menuitem', { name: action, exact: true }).click()
  }
  await row(lin, '苏禾').waitFor()
  const before = await titles()

  await choose('苏禾', '置顶')
  await expect.poll(titles).toEqual(['苏禾', ...before.filter((name) => name !== '苏禾')])

  expect(await tabBadge()).toMatch(/^6\n/)
  await choose('周末徒步小队', '静音')
  await row(lin, '周末徒步小队').getByRole('img', { name: '已静音' }).waitFor()
  await expect.poll(tabBadge).toMatch(/^2\n/)

  await choose('顾南', '标记为已读')
  await badge('顾南').waitFor({ state: 'detached' })
  await choose('王大勇', '标记为未读')
  await expect.poll(() => badge('王大勇').innerText()).toBe('1')

  await choose('陈一舟', '删除会话')
  await expect.poll(titles).not.toContain('陈一舟')

  const after = await titles()
  await lin.reload()
  await row(lin, '王大勇').waitFor()
  await expect.poll(tabBadge).toMatch(/^1\n/)
  await expect.poll(titles).toEqual(after)
})

it('shows after a lost line what a reloaded list shows', async ({ lin, town }) => {
  const line = await cuttableLine(lin)
  const rows = () => top(lin).locator('.conversation').allInnerTexts()
  await row(lin, '王大勇').waitFor()
  const before = await rows()

  line.cut()
  await lin.getByText('连接失败').waitFor()
  const [pad, gu] = await Promise.all([LIN, GU].map((person) => ownClient(town, person, 9)))
  const chat = (target: string) => ({ type: 0, target, line: 0 })
  await pad!.setConversationTop(chat('su'), 1)
  pad!.clearUnreadStatus(chat('gu'))
  pad!.removeConversation(chat('chen'), false)
  await gu!.modifyMyInfo(0, '顾北')
  for (const words of ['在吗', '看到回我']) {
    await gu!.send(chat('lin'), { type: 1, searchableContent: words })
  }
  line.mend()
  await row(lin, '顾北').getByText('看到回我').waitFor()
  await lin.waitForTimeout(300)
  const after = await rows()
  await lin.reload()
  await row(lin, '王大勇').waitFor()
  await expect.poll(rows).toEqual(after)
  expect(after).not.toEqual(before)
  for (const phone of [pad, gu]) phone!.disconnect()
})

it('starts a group from picked friends, also when the network was away', async ({ lin, gu }) => {
  await lin.getByRole('button', { name: '更多' }).click()
  await lin.getByRole('menuitem', { name: '发起群聊' }).click()
  for (const name of ['顾南', '苏禾']) await lin.getByRole('checkbox', { name }).check()
  await unplug(lin)
  await lin.getByRole('button', { name: '完成 (2)' }).click()
  await lin.getByText('群聊创建失败').waitFor()
  await plugIn(lin)
  await lin.getByRole('button', { name: '重试' }).click()
  await lin.getByRole('heading', { name: '林晓雨、顾南、苏禾' }).waitFor()
  await row(gu, '林晓雨、顾南、苏禾').waitFor()
})

it('asks nothing about a group that was being made when its user was signed off', async ({ lin, town }) => {
  let isHeld = false
  await lin.context().routeWebSocket(/\/im$/, (socket) => {
    const server = socket.connectToServer()
    socket.onMessage((frame) => void (isHeld || server.send(frame)))
    server.onMessage((frame) => void (isHeld || socket.send(frame)))
  })
  await lin.reload()
  await lin.getByRole('button', { name: '更多' }).click()
  await lin.getByRole('menuitem', { name: '发起群聊' }).click()
  for (const name of ['顾南', '苏禾']) await lin.getByRole('checkbox', { name }).check()
  isHeld = true
  await lin.getByRole('button', { name: '完成 (2)' }).click()
  await lin.getByRole('button', { name: '不再等待' }).click()
  await signIn(town.url, LIN)
  await go(lin, 'group/GroupMainPage')
  await lin.getByRole('button', { name: '知道了' }).click()
  await expect.poll(() => lin.getByRole('dialog').count()).toBe(0)
})

it('drops a notice in for a message only where it is not seen to come', async ({ lin, gu }) => {
  const write = async (words: string) => {
    await gu.getByRole('textbox').fill(words)
    await gu.getByRole('button', { name: '发送' }).click()
  }
  await row(gu, '林晓雨').click()
  await write('看到了吗')
  await row(lin, '顾南').getByText('看到了吗').waitFor()
  await lin.getByRole('button', { name: '我的' }).click()
  await write('还在吗')
  await lin.getByRole('button', { name: /还在吗/ }).waitFor()
  expect(await lin.getByRole('button', { name: /看到了吗/ }).count()).toBe(0)
})
