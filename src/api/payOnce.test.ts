import { expect, test, vi } from 'vitest'
import { AppError, NoAnswer } from '@/base/errors'
import { session } from '@/base/session'
import { hasUnansweredPayment, payOnce } from './payOnce'

const AMOUNT = { amount: '7' }

const signIn = (userId: string) => session.begin({ userId, token: userId, imToken: userId })

test('it is the same payment with another password, in another way and after signing out; the next one is new', async () => {
  signIn('lin')
  const send = vi.fn<(fields: object) => Promise<object>>().mockRejectedValue(new Error('no answer'))
  // Each time the app begins, it is made anew.
  const pay = (how: object, name = 'gold') => payOnce(name, send)({ ...AMOUNT, ...how })

  await pay({ payType: 0, password: '111111' }).catch(() => {})
  await pay({ payType: 0, password: '222222' }).catch(() => {})
  await pay({ payType: 1 }, 'charge').catch(() => {})
  session.end('signed-out')
  signIn('zhou')
  await pay({ payType: 1 }).catch(() => {})
  session.end('kicked-off')
  signIn('lin')
  send.mockResolvedValue({})
  await pay({ payType: 1 })
  await pay({ payType: 1 })

  const [first, again, other, somebody, last, next] = send.mock.calls.map(
    ([fields]) => fields as { requestId: string },
  )
  const { requestId } = first!
  expect(again).toEqual({ ...AMOUNT, payType: 0, password: '222222', requestId, again: true })
  expect(last).toEqual({ ...AMOUNT, payType: 1, requestId, again: true })
  expect(next).toEqual({ ...AMOUNT, payType: 1, requestId: expect.any(String) })
  expect(new Set([first, other, somebody, next].map((one) => one!.requestId)).size).toBe(4)
})

test('it is the same payment when the phone’s clock was set after the first try', async () => {
  signIn('gu')
  vi.useFakeTimers({ toFake: ['Date'] })
  const send = vi.fn<(fields: object) => Promise<object>>().mockRejectedValue(new Error('no answer'))
  await payOnce('gift', send)(AMOUNT).catch(() => {})
  vi.setSystemTime(Date.now() + 3600_000)
  await payOnce('gift', send)(AMOUNT).catch(() => {})
  vi.useRealTimers()
  expect(send.mock.calls[1]).toEqual([{ ...send.mock.calls[0]![0], again: true }])
})

const refusal = new AppError(403, '支付密码错误，请重试')
test.each([
  ['refused', false, refusal],
  ['not answered', true, new NoAnswer()],
  ['given up on its way', true, new AppError(524, '请求失败')],
])(
  'when the first try was %s and the second one refused, money may have been taken: %s',
  async (what, may, first) => {
    signIn(what)
    const send = vi
      .fn<(fields: object) => Promise<object>>()
      .mockRejectedValueOnce(first)
      .mockRejectedValue(refusal)
    for (let tries = 0; tries < 2; tries++) {
      await expect(payOnce('gift', send)(AMOUNT)).rejects.toThrow()
      expect(hasUnansweredPayment()).toBe(may)
    }
  },
)
