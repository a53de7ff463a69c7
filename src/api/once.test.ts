import { expect, test, vi } from 'vitest'
import { once } from './once'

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
