import { beforeEach, expect, test, vi } from 'vitest'
import { NoAnswer } from '@/base/errors'
import { isLoading } from '@/host'
import { pay } from '@/host/payment'
import { alipay, type PaymentChoice, payWith, wxpay } from './payment'

vi.mock('@/host/payment', () => ({ pay: vi.fn() }))
beforeEach(() => void vi.mocked(pay).mockReset().mockResolvedValue({ errMsg: 'requestPayment:ok' }))

const wxOrder = { nonceStr: 'n', mchId: 7, prepayId: 'p', timestamp: 1, sign: 's' }

test.each<[PaymentChoice, object, unknown, unknown[][]]>([
  [{ method: 'balance', password: '012345' }, { payType: 0, password: '012345' }, {}, []],
  [{ method: 'coin' }, { payType: 5 }, {}, []],
  [{ method: 'alipay' }, { payType: 1 }, 'order text', [['alipay', 'order text']]],
  [
    { method: 'wechat' },
    { payType: 2 },
    wxOrder,
    [['wxpay', expect.objectContaining({ partnerid: '7', prepayid: 'p', timestamp: '1' })]],
  ],
])('%o is ordered with %o', async (choice, how, made, paid) => {
  const order = vi.fn(async () => made)
  await payWith(choice, order)
  expect(order.mock.calls).toEqual([[how]])
  expect(vi.mocked(pay).mock.calls).toEqual(paid)
})

test('a payment has failed when the app cancels it, or when the money came back', async () => {
  const buy = () => payWith({ method: 'alipay' }, async () => 'order')
  vi.mocked(pay).mockRejectedValueOnce(new Error('requestPayment:fail cancel'))
  await expect(buy()).rejects.toThrow('支付失败')
  vi.mocked(pay).mockResolvedValueOnce({ errMsg: 'requestPayment:ok', isDelivered: false })
  await expect(buy()).rejects.toThrow('已退回钱包余额')
  await expect(payWith({ method: 'wechat' }, () => Promise.reject(new Error('refused')))).rejects.toThrow(
    'refused',
  )
  expect(pay).toHaveBeenCalledTimes(2)
})

test('the user waits until the payment app is there', async () => {
  vi.mocked(pay).mockImplementationOnce(async () => {
    expect(isLoading()).toBe(true)
    return { errMsg: 'requestPayment:ok' }
  })
  await payWith({ method: 'wechat' }, async () => wxOrder)
  expect(isLoading()).toBe(false)
})

test('what was paid in another way already is paid no more', async () => {
  expect(await payWith({ method: 'alipay' }, async () => ({ wasPaid: true }))).toEqual({ wasPaid: true })
  expect(pay).not.toHaveBeenCalled()
})

test('without an answer only what needs no payment app may have been paid', async () => {
  const buy = (method: 'coin' | 'wechat') => payWith({ method }, () => Promise.reject(new NoAnswer()))
  await expect(buy('coin')).rejects.toThrow('付款结果未知。请尽快重试，不会重复扣款')
  await expect(buy('wechat')).rejects.toThrow('网络错误，请稍后重试')
})

test('a payment ends in exactly one of the two callbacks', async () => {
  const paid = { errMsg: 'requestPayment:ok' }
  const ended = { paid: vi.fn(), failed: vi.fn() }
  vi.mocked(pay).mockResolvedValueOnce(paid).mockRejectedValue(new Error('cancel'))
  await wxpay(wxOrder, ended.paid, ended.failed)
  const sent = { partnerid: '7', timestamp: '1', package: 'Sign=WXPay' }
  expect(pay).toHaveBeenCalledWith('wxpay', expect.objectContaining(sent))
  expect([ended.paid.mock.calls, ended.failed.mock.calls]).toEqual([[[paid]], []])
  await alipay('order', ended.paid, ended.failed)
  await alipay('order', ended.paid)
  expect([ended.paid.mock.calls.length, ended.failed.mock.calls.length]).toEqual([1, 1])
})
