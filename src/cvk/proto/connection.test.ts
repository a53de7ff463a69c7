/*
 * Plays the IM module with a double and fake timers to check when the app hears of its connection.
 * A test starts with a chosen time of the last connection and number of friends, sends status
 * changes, and moves the clock to see what was published. The connection state is shared by the
 * tests, so the hooks around them have to bring it back to a known point.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ConnectionStatus, cvk, EventType, proto } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'

const { ConnectionStatusConnected: Connected, ConnectionStatusUnconnected: Unconnected } = ConnectionStatus

const heard = vi.fn()
const now = () => Date.now() / 1000

/** A module that was last connected at `last` and knows as many friends. */
function start(last: number, friends: number) {
  const im = installImDouble({
    connect: () => last,
    getMyFriendList: () => Array.from({ length: friends }, (_, i) => `u${i}`),
  })
  // The state outlives a single test, so init runs for the first one only.
  if (!cvk.isInitialized) cvk.init()
  // Puts the published status back to 0, which a later expectation relies on; the call that this
  // causes is then wiped from the mock.
  im.notify('onConnectionStatusChange', 0)
  heard.mockClear()
  expect(cvk.connect('me', 'token')).toBe(last)
  return im
}

beforeEach(() => {
  vi.useFakeTimers()
  cvk.eventEmitter.off(EventType.ConnectionStatusChanged)
  cvk.eventEmitter.on(EventType.ConnectionStatusChanged, heard)
})
afterEach(async () => {
  void cvk.disconnect()
  // Signing out leaves this flag as it is, so it is reset by hand; otherwise a long absence could
  // carry over into the next test. Running the timers lets the second that disconnect waits pass
  // as well.
  proto.needPreloadDefaultData = false
  await vi.runAllTimersAsync()
})

it('tells of the connection at once after a short absence', () => {
  // An hour is well below the week that calls for a preload, so nothing is fetched and nothing
  // waits.
  const im = start(now() - 3600, 1000)
  im.notify('onConnectionStatusChange', String(Connected))
  expect(heard).toHaveBeenCalledWith(Connected)
  expect(im.called('getMyFriendList')).toEqual([])
})

// The wait is 4 seconds per 2000 people, rounded: 999 / 2000 rounds to 0, 1000 / 2000 to 1 and so
// 4000 ms, 3000 / 2000 to 2 and so 8000 ms.
it.each([
  [0, 0],
  [999, 0],
  [1000, 4000],
  [3000, 8000],
])('after a long absence gives the data of %i people %i ms to arrive, once', (friends, delay) => {
  const im = start(0, friends)
  im.notify('onConnectionStatusChange', Connected)
  expect(heard).not.toHaveBeenCalled()
  // While the data is on its way the old status stands, so events that need a connection are still
  // held back.
  expect(proto.connectionStatus).toBe(0)
  if (delay) vi.advanceTimersByTime(delay - 1)
  expect(heard).not.toHaveBeenCalled()
  // Even a wait of 0 ms goes through a timer, so that Connected comes with this step and not
  // within the notification.
  vi.advanceTimersByTime(1)
  expect(heard.mock.calls).toEqual([[Connected]])

  // The first Connected used up the need for a preload, so the one after a short drop is told at
  // once.
  im.notify('onConnectionStatusChange', Unconnected)
  im.notify('onConnectionStatusChange', Connected)
  expect(heard.mock.calls).toEqual([[Connected], [Unconnected], [Connected]])
})

it.each([
  ['the line drops', (im: ReturnType<typeof start>) => im.notify('onConnectionStatusChange', Unconnected)],
  ['one signs out', () => void cvk.disconnect()],
  ['somebody else signs in', () => void cvk.connect('other', 'token')],
])('forgets a connection that is still waiting when %s', (_, happens) => {
  // With 1000 friends Connected waits 4 seconds; the 10 seconds below would bring it out if it
  // were not cancelled.
  const im = start(0, 1000)
  im.notify('onConnectionStatusChange', Connected)
  happens(im)
  vi.advanceTimersByTime(10_000)
  expect(heard).not.toHaveBeenCalledWith(Connected)
})

it('tells of a refusal, then leaves; and leaves only once the second has passed', async () => {
  const im = start(now(), 0)
  im.notify('onConnectionStatusChange', Connected)
  im.notify('onConnectionStatusChange', ConnectionStatus.ConnectionStatusRejected)
  expect(heard).toHaveBeenLastCalledWith(-3)
  // The refusal alone makes the app leave, with both flags at their defaults. The module is asked
  // at once; only the promise takes the second.
  expect(im.called('disconnect')).toEqual([[false, false]])

  const left = vi.fn()
  void cvk.disconnect(true).then(left)
  await vi.advanceTimersByTimeAsync(999)
  expect(left).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(left).toHaveBeenCalled()
  expect(im.called('disconnect').at(-1)).toEqual([true, false])
})
