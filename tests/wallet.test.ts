import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { at, said, tap, top } from './browser'
import { it } from './it'

async function type(phone: Page, keys: string) {
  for (const key of keys) await tap(phone, key)
}

async function openChat(phone: Page, name: string) {
  await phone.bringToFront()
  await phone.getByText(name, { exact: true }).first().click()
  await at(phone, 'conversation/ConversationPage')
}

const gift = (phone: Page, name: string) => phone.getByRole('article').filter({ hasText: name })

it('recharges at the cashier, buys gold from the balance and gives a gift, which the other phone shows', async ({
  lin,
  chen,
}) => {
  await lin.bringToFront()
  await tap(lin, '我的')
  // The me page shows where one is.
  await tap(lin, '允许')
  await lin.getByText('钱包').click()
  await lin.getByText('¥394.6').click()
  await tap(lin, '充值')
  await at(lin, 'wallet/WalletRecharge')
  await type(lin, '20')
  for (const outcome of ['让支付失败', '取消支付']) {
    await tap(lin, '充值')
    await tap(lin, outcome)
    await said(lin, '支付失败')
  }
  await tap(lin, '充值')
  await lin.getByText('20.00').waitFor()
  // The cashier's first report gets lost: until there is an answer nothing says "paid".
  await lin.route('**/phone/cashier', (route) => route.abort(), { times: 1 })
  await tap(lin, '确认支付')
  await said(lin, '正在等待商家确认…')
  await at(lin, 'wallet/balance')
  await top(lin).getByText('414.6').waitFor()
  await lin.reload()
  await at(lin, 'chat/index')

  await openChat(chen, '林晓雨')
  await openChat(lin, '陈一舟')
  await tap(lin, '更多功能')
  await tap(lin, '赞赏')
  await tap(lin, '充值')
  await lin.getByLabel('充值金额', { exact: true }).fill('5')
  await lin.getByRole('radio', { name: '余额支付' }).click()
  await tap(lin, '确认支付')
  await tap(lin, '去设置')
  await lin.getByPlaceholder('输入支付密码').fill('012345')
  await lin.getByPlaceholder('确认支付密码').fill('012345')
  await lin.getByRole('checkbox').click()
  await tap(lin, '确认')
  await tap(lin, '确认支付')
  await type(lin, '111111')
  await said(lin, '支付密码错误，请重试')
  await type(lin, '012345')
  await lin.getByText('1620').waitFor()

  await lin.getByRole('radio', { name: '玫瑰' }).click()
  await lin.getByRole('spinbutton').fill('3')
  await tap(lin, /确认赞赏/)
  await chen.bringToFront()
  await gift(chen, '玫瑰').waitFor()
  expect(await gift(chen, '玫瑰').innerText()).toMatch(/To:\s*陈一舟\s*X\s*3\s*玫瑰/)
  await lin.bringToFront()
  await gift(lin, '玫瑰').waitFor()
})

it('rewards the author of a message in a group, while the others look on', async ({ lin, chen, gu }) => {
  const group = '周末徒步小队'
  const others = [chen, gu]
  for (const phone of [...others, lin]) await openChat(phone, group)
  await lin.getByRole('article').filter({ hasText: '苏老板大气' }).press('Enter')
  await lin.getByRole('menuitem', { name: '赞赏' }).click()
  await lin.getByText('送给 陈一舟').waitFor()
  await lin.getByRole('radio', { name: '咖啡' }).click()
  await tap(lin, /确认赞赏/)
  for (const phone of others) {
    await phone.bringToFront()
    await gift(phone, '咖啡').waitFor()
  }
})

it('credits a store purchase whose check failed at first after a reload', async ({ wang: iphone }) => {
  await iphone.evaluate(() => {
    localStorage['phone:wang'] = JSON.stringify({
      ...JSON.parse(localStorage['phone:wang']),
      platform: 'ios',
    })
  })
  await iphone.reload()
  await at(iphone, 'chat/index')
  const openGifts = async () => {
    await openChat(iphone, '林晓雨')
    await tap(iphone, '更多功能')
    await tap(iphone, '赞赏')
  }
  await openGifts()
  await tap(iphone, '充值')
  await tap(iphone, /立即充值/)
  await tap(iphone, '取消支付')
  await said(iphone, '支付已取消')

  await iphone.getByRole('radio', { name: /70/ }).click()
  await iphone.route('**/iap/gold/charge', (route) => route.abort())
  await tap(iphone, '立即充值10元')
  await tap(iphone, '确认支付')
  await iphone.getByText('已付款，金币尚未到账').waitFor()
  await iphone.unroute('**/iap/gold/charge')

  await iphone.reload()
  await at(iphone, 'chat/index')
  // It needs no other purchase.
  await openGifts()
  await said(iphone, '恢复成功')
  await iphone.getByRole('dialog', { name: '礼物' }).getByText('70').waitFor()
})
