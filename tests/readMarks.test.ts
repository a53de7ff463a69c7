import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { CHEN, top } from './browser'
import { chat, named, open, write } from './chatSteps'
import { it } from './it'

const GROUP = '周末徒步小队'

/** What stands under the last of one's own messages. */
const mark = (phone: Page) => chat(phone).locator('.receipt').last()
const says = (phone: Page, text: string) => expect.poll(() => mark(phone).textContent()).toBe(text)

const back = (phone: Page) => top(phone).getByRole('button', { name: '返回' }).click()

it('says 已读 when the other one has the chat before their eyes, and not before', async ({ lin, chen }) => {
  await open(lin, '陈一舟')
  await write(lin, '到了吗')
  await says(lin, '未读')
  await open(chen, '林晓雨')
  await says(lin, '已读')

  await top(chen).getByRole('button', { name: '聊天信息' }).click()
  await top(chen).getByRole('log').waitFor({ state: 'detached' })
  await write(lin, '我在东门')
  await chen.waitForTimeout(1000)
  await says(lin, '未读')
  await chen.goBack()
  await says(lin, '已读')
})

it('loses no mark when a line is cut or a phone is closed', async ({ lin, chen, town }) => {
  await open(lin, '陈一舟')
  await write(lin, '路上看到一只橘猫')
  await named(chen, '路上看到一只橘猫').waitFor()

  // The reader's report goes nowhere, and their phone is closed.
  let isCut = true
  await chen.context().routeWebSocket(/\/receipts$/, (socket) => {
    if (isCut) void socket.close()
    else socket.connectToServer()
  })
  await chen.reload()
  await open(chen, '林晓雨')
  await chat(chen).getByText('路上看到一只橘猫').waitFor()
  await chen.close()
  await says(lin, '未读')

  // The author's phone is closed when it arrives after all.
  await lin.goto('about:blank')
  isCut = false
  const again = await chen.context().newPage()
  await again.goto(`${town.url}/?phone=chen`)
  await top(again).getByText(GROUP).first().waitFor()
  await again.waitForTimeout(500)
  await lin.goto(`${town.url}/?phone=lin`)
  await open(lin, '陈一舟')
  await says(lin, '已读')
})

it('shows the next user of a phone none of the marks of the one before', async ({ lin, town }) => {
  await open(lin, '王大勇')
  await says(lin, '已读')
  await lin.goto('about:blank')
  const phone = await town.phoneOf(CHEN, 'lin')
  await open(phone, GROUP)
  // He wrote "苏老板大气" last: 顾南 alone has been there since.
  await says(phone, '已读 1/5')
  await open(phone, '林晓雨')
  await write(phone, '在吗')
  await says(phone, '未读')
})

it('counts who has seen a group message, and names them', async ({ lin, chen, zhou, su }) => {
  await open(lin, GROUP)
  await write(lin, '我多带一双手套')
  await says(lin, '已读 0/5')
  await open(chen, GROUP)
  await says(lin, '已读 1/5')
  await open(zhou, GROUP)
  await says(lin, '已读 2/5')

  await mark(lin).click()
  await top(lin).getByRole('heading', { name: '已读人员列表' }).waitFor()
  const readers = top(lin).getByRole('listitem')
  await expect.poll(() => readers.allInnerTexts()).toEqual(['周子墨\n刚刚', '陈一舟\n刚刚'])
  // The open list follows.
  await open(su, GROUP)
  await readers.getByText('苏禾').waitFor()

  await back(lin)
  await back(lin)
  await named(lin, '已读 3').first().waitFor()
})
