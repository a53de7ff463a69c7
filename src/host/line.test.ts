import { afterEach, expect, test, vi } from 'vitest'
import { Line } from './line'

afterEach(() => vi.useRealTimers())

test('a phone that wakes up with a dead line has another one at once, and soon when nobody says that it does', () => {
  vi.useFakeTimers()
  const open = vi.fn(() => ({ send() {}, close() {}, onOpen() {}, onMessage() {}, onClose() {} }))
  const line = new Line({ open, opened() {}, heard() {}, lost() {}, trying() {} }, 25_000)
  line.start()
  line.hurry()
  expect(open).toHaveBeenCalledTimes(1)
  // Timers stand still while a phone sleeps.
  vi.setSystemTime(Date.now() + 60_000)
  line.hurry()
  expect(open).toHaveBeenCalledTimes(2)
  vi.setSystemTime(Date.now() + 60_000)
  vi.advanceTimersByTime(8000)
  expect(open).toHaveBeenCalledTimes(3)
  line.stop()
})

test('what lay on the phone while it slept keeps no dead line, and tells nothing', () => {
  vi.useFakeTimers()
  const sockets = [0, 1].map(() => ({
    send() {},
    close() {},
    onOpen() {},
    onMessage(_text: string) {},
    onClose() {},
  }))
  const open = vi.fn(() => sockets[open.mock.calls.length - 1]!)
  const heard = vi.fn()
  const line = new Line({ open, opened() {}, heard, lost() {}, trying() {} }, 25_000)
  line.start()
  vi.setSystemTime(Date.now() + 8 * 3600_000)
  sockets[0]!.onMessage('"old"')
  sockets[1]!.onMessage('"new"')
  expect(heard.mock.calls).toEqual([['new']])
  line.stop()
})
