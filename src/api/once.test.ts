import { afterEach, expect, test, vi } from 'vitest'
import { once, payOnce } from './once'

afterEach(() => void vi.useRealTimers())

test('until the answer comes, the same write goes out as the same request', async () => {
  const send = vi.fn<(fields: { text: string; requestId?: string }) => Promise<string>>()
  const publish = once(send)
  const ids = () => send.mock.calls.map(([{ requestId }]) => requestId)

  send.mockRejectedValueOnce(new Error('no answer')).mockRejectedValueOnce(new Error('no answer'))
  await expect(publish({ text: 'a' })).rejects.toThrow()
  await expect(publish({ text: 'b' })).rejects.toThrow()
  await publish({ text: 'a' })
  await publish({ text: 'a' })
  const [a, b, again, later] = ids()
  expect(again).toBe(a)
  expect(new Set([a, b, later]).size).toBe(3)
})

test('with another pay password it is the same payment, tried again; the next one is new', async () => {
  const send = vi.fn<(fields: { amount: string; password: string }) => Promise<object>>(async () => ({}))
  const pay = payOnce(send)
  send.mockRejectedValueOnce(new Error('no answer'))
  await pay({ amount: '7', password: '111111' }).catch(() => {})
  await pay({ amount: '7', password: '222222' })
  await pay({ amount: '7', password: '222222' })
  const [first, again, next] = send.mock.calls.map(([fields]) => fields as { requestId?: string })
  expect(again).toEqual({ ...first, password: '222222', again: true })
  expect(next).toEqual({ amount: '7', password: '222222', requestId: expect.any(String) })
  expect(next!.requestId).not.toBe(first!.requestId)
})

test('so long as somebody goes on trying it is the same payment; the next day it is another one', async () => {
  vi.useFakeTimers()
  const send = vi.fn<(fields: object) => Promise<object>>().mockRejectedValue(new Error('no answer'))
  const post = once(send)
  for (const minutes of [0, 8, 8, 12 * 60]) {
    vi.advanceTimersByTime(minutes * 60_000)
    await post({ text: '早安' }).catch(() => {})
  }
  const [first, again, last, next] = send.mock.calls.map(([fields]) => fields as { requestId: string })
  expect([again, last]).toEqual([1, 2].map(() => ({ ...first, again: true })))
  expect(next).toEqual({ text: '早安', requestId: expect.any(String) })
  expect(next!.requestId).not.toBe(first!.requestId)
})
