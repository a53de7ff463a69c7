// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { memoryStore } from '@/base/platformStore'
import { Sender } from './sender'
import type { Transport } from './transport'

const conversation = (target: string) => ({ type: 0, target, line: 0 })
const message = (key: number, target: string, content: object) => ({
  key,
  op: 'sendMessage',
  args: [conversation(target), { type: 1, ...content }, []],
  at: 0,
})

const senderOn = (phone: string, upload: Transport['upload'], sent: number[]) =>
  new Sender({
    transport: { upload, storage: memoryStore(), phone } as unknown as Transport,
    token: () => '',
    connected: () => true,
    send: ({ key }) => sent.push(key) > 0,
    uploading() {},
    uploaded() {},
    answered() {},
  })

test('texts wait for a file ahead of them in their chat, over a failed try too, but not for long', async () => {
  vi.useFakeTimers()
  const sent: number[] = []
  const upload = vi.fn(() => new Promise<string>((resolve) => setTimeout(resolve, 60_000, 'http://film')))
  upload.mockRejectedValueOnce(1)
  const sender = senderOn('a', upload, sent)
  sender.add(message(1, 'bo', { localMediaPath: 'film.mp4' }))
  await vi.advanceTimersByTimeAsync(0)
  sender.add(message(2, 'bo', {}))
  sender.add(message(3, 'cy', {}))
  expect(sent).toEqual([3])
  await vi.advanceTimersByTimeAsync(10_000)
  expect(sent).toEqual([3, 2])
  await vi.advanceTimersByTimeAsync(53_000)
  expect(sent).toEqual([3, 2, 1])
  expect(upload).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})

test('files arrive in the order in which they were picked, three at a time on their way', async () => {
  vi.useFakeTimers()
  const sent: number[] = []
  const takes: Record<string, number> = { film: 30_000, second: 1000, third: 1000, fourth: 1000 }
  const upload = vi.fn(
    (file: string) => new Promise<string>((done) => setTimeout(done, takes[file], 'http://')),
  )
  const sender = senderOn('c', upload, sent)
  Object.keys(takes).forEach((file, i) => sender.add(message(i, 'bo', { localMediaPath: file })))
  expect(upload).toHaveBeenCalledTimes(3)
  await vi.advanceTimersByTimeAsync(12_000)
  sender.add(message(9, 'bo', {}))
  expect(upload).toHaveBeenCalledTimes(4)
  expect(sent).toEqual([9])
  await vi.advanceTimersByTimeAsync(18_000)
  expect(sent).toEqual([9, 0, 1, 2, 3])
  vi.useRealTimers()
})

test('a file that the line never carries whole is tried less and less often, whatever else goes out', async () => {
  vi.useFakeTimers()
  const upload = vi.fn((_file: string) => Promise.reject(1))
  const sender = senderOn('d', upload, [])
  for (const i of [1, 2, 3, 4]) sender.add(message(i, 'bo', { localMediaPath: `${i}` }))
  await vi.advanceTimersByTimeAsync(0)
  expect(upload.mock.calls.map(([file]) => file)).toEqual(['1', '2', '3', '4'])
  for (const tries of [5, 6, 6, 7, 7, 8]) {
    for (let minute = 0; minute < 60; minute += 10) {
      await vi.advanceTimersByTimeAsync(10_000)
      sender.startOver()
      sender.add(message(100 + sender.outbox.all().length, 'cy', {}))
    }
    expect(upload).toHaveBeenCalledTimes(4 * tries)
  }
  // Nor does a new one wait until it is their turn.
  sender.add(message(5, 'bo', { localMediaPath: '5' }))
  await vi.advanceTimersByTimeAsync(0)
  expect(upload).toHaveBeenCalledTimes(4 * 8 + 5)
  vi.useRealTimers()
})
