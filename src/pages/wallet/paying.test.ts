import { defineComponent, h } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appServerApi, type Wallet } from '@/api'
import { payOnce } from '@/api/payOnce'
import { NoAnswer } from '@/base/errors'
import PaymentSelector from '@/components/payment/PaymentSelector.vue'
import { phone as settings } from '@/host/phone'
import { openInPhone } from '../openInPhone'

const wallet: Wallet = {
  balance: 9.9,
  gold: 98,
  hasPassword: true,
  openId: '',
  alipayAccount: '',
  realname: '',
}
const confirmed = vi.fn()

beforeEach(() => {
  vi.spyOn(appServerApi, 'getWallet').mockImplementation(async () => envelope(wallet))
  vi.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('no network'))
})
afterEach(() => {
  settings.platform = 'android'
  vi.restoreAllMocks()
  confirmed.mockClear()
})

const envelope = (data: Wallet) => ({ code: 200, msg: '', data })

/** A page that sells something for 9.9 yuan. */
const open = () =>
  openInPhone(
    defineComponent(() => () => h(PaymentSelector, { visible: true, amount: '9.90', onConfirm: confirmed })),
  )

test('the balance pays with six digits, which may begin with 0, and each try begins anew', async () => {
  const phone = await open()
  expect(phone.top().text()).toMatch(/¥9\.90微信支付.*支付宝.*余额支付余额: ¥9\.9/)
  await phone.tap('余额支付余额: ¥9.9')
  await phone.tap('确认支付')
  for (const key of '0123451') await phone.tap(key)
  for (const key of '00000') await phone.tap(key)
  expect(confirmed.mock.calls).toEqual([
    [{ method: 'balance', password: '012345', amount: '9.90', coinAmount: 0 }],
    [{ method: 'balance', password: '100000', amount: '9.90', coinAmount: 0 }],
  ])
})

test('the pad is empty for whoever comes back with a new password', async () => {
  const phone = await open()
  await phone.tap('余额支付余额: ¥9.9')
  await phone.tap('确认支付')
  for (const key of '123') await phone.tap(key)
  await phone.tap('忘记支付密码？')
  await phone.tap('返回')
  for (const key of '654321') await phone.tap(key)
  expect(confirmed.mock.lastCall![0].password).toBe('654321')
})

test('an iPhone pays in gold, and offers more of it where a coin is missing', async () => {
  settings.platform = 'ios'
  const phone = await open()
  expect(phone.top().text()).toMatch(/^选择支付方式99 金币金币支付余额: 98金币确认支付/)
  await phone.tap('确认支付')
  expect(phone.screen.text()).toContain('您的金币余额不足，是否前往充值？')
  await phone.tap('充值')
  await vi.waitFor(() => expect(phone.top().text()).toContain('平台倡导量入为出，理性消费'))
  expect(confirmed).not.toHaveBeenCalled()

  vi.mocked(appServerApi.getWallet).mockResolvedValue(envelope({ ...wallet, gold: 99 }))
  await phone.tap('关闭')
  await phone.tap('确认支付')
  expect(confirmed).toHaveBeenCalledExactlyOnceWith({ method: 'coin', amount: '9.90', coinAmount: 99 })
})

test('who has no pay password is led to set one; an unreadable wallet is not taken for an empty one', async () => {
  vi.mocked(appServerApi.getWallet).mockResolvedValue(envelope({ ...wallet, hasPassword: false }))
  let phone = await open()
  await phone.tap('余额支付余额: ¥9.9')
  await phone.tap('确认支付')
  expect(phone.screen.text()).toContain('使用余额需要支付密码，你还没有设置。')

  settings.platform = 'ios'
  vi.mocked(appServerApi.getWallet).mockRejectedValue(new Error('no answer'))
  phone = await open()
  await phone.tap('确认支付')
  expect(phone.screen.text()).toContain('钱包读取失败')
  expect(phone.screen.text()).not.toContain('金币不足')
  expect(confirmed).not.toHaveBeenCalled()
})

test('what a payment without an answer may have taken keeps nobody from trying it again', async () => {
  settings.platform = 'ios'
  const phone = await open()
  const pay = payOnce('ticket', () => Promise.reject(new NoAnswer()))
  await expect(pay({})).rejects.toThrow()
  await phone.tap('确认支付')
  expect(confirmed).toHaveBeenCalledExactlyOnceWith({ method: 'coin', amount: '9.90', coinAmount: 99 })
})
