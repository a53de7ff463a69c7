import { expect, test, vi } from 'vitest'
import { appServerApi } from '@/api'
import { pay } from '@/host/payment'
import { openInPhone } from '../openInPhone'
import WalletRecharge from './WalletRecharge.vue'

vi.mock('@/host/payment', () => ({ pay: vi.fn() }))

test('until the merchant has the money, the page says so and takes no second payment', async () => {
  const order = vi.spyOn(appServerApi, 'walletCharge').mockResolvedValue('order')
  let arrive = (_: { errMsg: string }) => {}
  vi.mocked(pay).mockReturnValue(new Promise((done) => (arrive = done)))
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
