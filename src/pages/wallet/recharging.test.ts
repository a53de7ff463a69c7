import { beforeEach, expect, test, vi } from 'vitest'
import { appServerApi } from '@/api'
import { unopened } from '@/components/payment/useWallet'
import { waiting } from '@/host'
import { pay } from '@/host/payment'
import { openInPhone } from '../openInPhone'
import balance from './balance.vue'
import WalletRecharge from './WalletRecharge.vue'

vi.mock('@/host/payment', () => ({ pay: vi.fn() }))

const order = vi.spyOn(appServerApi, 'walletCharge')
let arrive = (_: { errMsg: string }) => {}
beforeEach(() => {
  order.mockReset().mockResolvedValue('order')
  vi.mocked(pay).mockImplementation(() => {
    // The cashier shows.
    waiting()!.end()
    return new Promise((done) => (arrive = done))
  })
})

test('until the merchant has the money, the page says so and takes no second payment', async () => {
  const phone = await openInPhone(WalletRecharge)
  await phone.tap('5')
  await phone.tap('充值')
  expect(phone.top().text()).toContain('支付正在确认')
  await phone.tap('确认中')
  expect(order).toHaveBeenCalledTimes(1)
  arrive({ errMsg: 'requestPayment:ok' })
  await phone.settled()
  expect(phone.screen.text()).toContain('充值成功')
})

test('who has gone back before the money is there sees it arrive', async () => {
  const wallet = { ...unopened, balance: 1 }
  vi.spyOn(appServerApi, 'getWallet').mockImplementation(async () => ({
    code: 200,
    msg: '',
    data: { ...wallet },
  }))
  const phone = await openInPhone(balance)
  await phone.tap('充值')
  await phone.tap('5')
  await phone.tap('充值')
  await phone.tap('返回')
  expect(phone.top().text()).toContain('我的余额(元)1')
  wallet.balance = 6
  arrive({ errMsg: 'requestPayment:ok' })
  await phone.settled()
  expect(phone.top().text()).toContain('我的余额(元)6')
})
