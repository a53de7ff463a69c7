import { afterEach, expect, test, vi } from 'vitest'
import { memoryStore } from '@/base/platformStore'
import type { PhoneSocket } from '@/host/socket'
import { Core } from './core'
import type { Transport } from './transport'

afterEach(() => void vi.useRealTimers())

test('goes by the server’s clock, as each frame tells it, also after the phone’s was set', async () => {
  const started = 1_800_000_000_000
  vi.useFakeTimers({ now: started })
  const socket: PhoneSocket = { send() {}, close() {}, onOpen() {}, onMessage() {}, onClose() {} }
  const core = new Core(
    {
      phone: 'a',
      platform: 5,
      storage: memoryStore(),
      shelf: { read: async () => new Map() },
      openSocket: () => socket,
      onReturn() {},
      onLeave() {},
    } as unknown as Transport,
    () => {},
  )
  core.connect('', 'lin', 'token')
  await vi.advanceTimersByTimeAsync(0)
  const hear = (now: number) => socket.onMessage(JSON.stringify({ t: 'ping', now, newest: 1 }))

  hear(started + 180_000)
  expect(core.now()).toBe(started + 180_000)
  // A frame takes a moment to arrive.
  hear(started + 179_950)
  expect(core.now()).toBe(started + 180_000)
  vi.setSystemTime(started - 3_600_000)
  hear(started + 181_000)
  expect(core.now()).toBe(started + 181_000)
})
