import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { at, CHEN, go, LIN, openTown } from './browser'

let town: Awaited<ReturnType<typeof openTown>>
beforeAll(async () => void (town = await openTown()))
afterAll(() => town.close())

const tap = (phone: Page, name: string | RegExp) =>
  phone.getByRole('button', { name, exact: true }).filter({ visible: true }).last().click()

async function type(phone: Page, keys: string) {
  for (const key of keys) await tap(phone, key)
}

async function openChat(phone: Page, name: string) {
  await phone.getByText(name).first().click()
  await at(phone, 'conversation/ConversationPage')
}

it('recharges at the cashier, buys gold from the balance and gives a gift, which the other phone shows', async () => {
  const [lin, chen] = await Promise.all([town.phoneOf(LIN, 'a'), town.phoneOf(CHEN, 'b')])
  await go(lin, 'me/MePage')
  await lin.getByText('钱包').click()
  await lin.getByText('¥394.6').click()
  await tap(lin, '充值')
  await at(lin, 'wallet/WalletRecharge')
  await type(lin, '20')
  for (const outcome of ['让支付失败', '取消支付']) {
    await tap(lin, '充值')
    await tap(lin, outcome)
    await lin.getByText('支付失败', { exact: true }).waitFor()
  }
  await tap(lin, '充值')
  await lin.getByText('20.00').waitFor()
  await tap(lin, '确认支付')
  await lin.getByText('充值成功').waitFor()
  await at(lin, 'wallet/balance')
  await lin.getByText('414.6').waitFor()

  await go(lin, 'chat/index')
  await openChat(lin, '陈一舟')
  await chen.bringToFront()
  await openChat(chen, '林晓雨')
  await lin.bringToFront()
  await tap(lin, '更多功能')
  await tap(lin, '赞赏')
  await tap(lin, '充值')
  await lin.screenshot({ path: '/tmp/w-gold.png' })
  await lin.getByLabel('充值金额', { exact: true }).fill('5')
  await lin.getByRole('radio', { name: '余额支付' }).click()
  await tap(lin, '确认支付')
  await tap(lin, '去设置')
  await lin.getByPlaceholder('输入支付密码').fill('012345')
  await lin.getByPlaceholder('确认支付密码').fill('012345')
  await lin.getByRole('checkbox').click()
  await tap(lin, '确认')
  await tap(lin, '确认支付')
  await lin.screenshot({ path: '/tmp/w-pad.png' })
  await type(lin, '111111')
  await lin.getByText('支付密码错误').waitFor()
  await type(lin, '012345')
  await lin.getByText('支付成功').waitFor()
  await lin.screenshot({ path: '/tmp/w-gift1.png' })

  await lin.getByRole('radio', { name: '玫瑰' }).click()
  await lin.screenshot({ path: '/tmp/w-gift2.png' })
  await tap(lin, /确认赞赏/)
  await chen.bringToFront()
  await chen.getByRole('article').filter({ hasText: '玫瑰' }).waitFor()
  await chen.screenshot({ path: '/tmp/w-gift3.png' })
  await lin.bringToFront()
  await lin.screenshot({ path: '/tmp/w-gift4.png' })
  expect(1).toBe(1)
})
