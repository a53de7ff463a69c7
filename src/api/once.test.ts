import { afterEach, expect, test, vi } from 'vitest'
import { once } from './once'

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
