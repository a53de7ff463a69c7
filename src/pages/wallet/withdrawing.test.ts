import { expect, test, vi } from 'vitest'
import { appServerApi } from '@/api'
import { openInPhone } from '../openInPhone'
import WalletWithdraw from './WalletWithdraw.vue'

const data = {
  balance: 1.15,
  gold: 0,
  hasPassword: true,
  openId: 'wx',
  alipayAccount: 'lin@example.com',
  realname: '林晓雨',
}
vi.spyOn(appServerApi, 'getWallet').mockImplementation(async () => ({ code: 200, msg: '', data }))

test.each([
  ['提现到支付宝', '1', '支付宝提现申请成功,请在右上角查看提现结果'],
  ['提现到微信', '2', '微信提现申请成功,请在右上角查看提现结果'],
])('%s takes the whole balance, to the cent, and says how it went', async (way, channel, outcome) => {
  const withDraw = vi.spyOn(appServerApi, 'withDraw').mockResolvedValue({})
  const phone = await openInPhone(WalletWithdraw)
  await phone.tap(way)
  await phone.tap('提现')
  for (const key of '012345') await phone.tap(key)
  expect(withDraw).toHaveBeenLastCalledWith({ channel, amount: '1.15', password: '012345' })
  expect(phone.screen.text()).toContain(outcome)
})

test('an account text without a holder is no account', async () => {
  const withDraw = vi.spyOn(appServerApi, 'withDraw').mockClear()
  data.realname = ''
  const phone = await openInPhone(WalletWithdraw)
  await phone.tap('提现')
  expect(phone.screen.text()).toContain('请先在右上角进行账号设置')
  expect(withDraw).not.toHaveBeenCalled()
})
