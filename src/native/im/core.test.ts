import { afterEach, expect, test, vi } from 'vitest'
import { memoryStore } from '@/base/platformStore'
import type { PhoneSocket } from '@/host/socket'
import { Core } from './core'
import type { Transport } from './transport'

afterEach(() => void vi.useRealTimers())

const started = 1_800_000_000_000

/** A phone with a signed-in user, and how the server tells it something. */
async function startedPhone() {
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
  return { core, tell: (frame: object) => socket.onMessage(JSON.stringify(frame)) }
}

test('goes by the server’s clock, as each frame tells it, also after the phone’s was set', async () => {
  const { core, tell } = await startedPhone()
  const hear = (now: number) => tell({ t: 'ping', now, newest: 1 })

  hear(started + 180_000)
  expect(core.now()).toBe(started + 180_000)
  // A frame takes a moment to arrive.
  hear(started + 179_950)
  expect(core.now()).toBe(started + 180_000)
  // What is written now was written after that.
  hear(started + 180_800)
  expect(core.now()).toBe(started + 180_800)
  vi.setSystemTime(started - 3_600_000)
  hear(started + 181_000)
  expect(core.now()).toBe(started + 181_000)
})

test.each([
  ['an hour behind', -1, -1],
  ['an hour ahead', 1, 1],
  ['an hour ahead, and right by then', 1, 0],
])('what was written without a line by a clock that is %s is not dated so', async (_, wrong, then) => {
  const HOUR = 3_600_000
  const { core, tell } = await startedPhone()
  const kinds =
    'users friends requests blocks settings groups members channels conversations messages joined changed'
  const lists = Object.fromEntries(kinds.split(' ').map((kind) => [kind, []]))
  for (const at of [started, started + HOUR]) {
    vi.setSystemTime(at + wrong * HOUR)
    core.write('sendMessage', { type: 0, target: 'an', line: 0 }, { type: 1 }, [])
    vi.setSystemTime(at + then * HOUR)
    core.connect('', 'lin', 'token')
    tell({ t: 'state', id: '', now: at, all: true, newest: 1, data: 'd', ...lists })
    expect(core.sender.outbox.all().at(-1)).toMatchObject({ at })
    vi.setSystemTime(at)
    tell({ t: 'ping', now: at, newest: 1 })
  }
})
