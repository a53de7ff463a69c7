import { expect, test, vi } from 'vitest'
import { platformStore } from '@/base/platformStore'
import { session } from '@/base/session'
import { notificationUtils } from './notificationUtils'

const host = vi.hoisted(() => ({
  appEvents: { on: vi.fn() },
  permissions: {},
  playSound: vi.fn(),
  setBadge: vi.fn(),
  vibrate: vi.fn(),
}))
vi.mock('@/host', () => host)

vi.useFakeTimers()
/** Long after the last message. */
const rest = () => vi.advanceTimersByTime(60_000)

test.each([
  [null, ['sound', 'vibrate', 'badge']],
  ['{"receiveNotifications":true,"vibrate":true}', ['vibrate']],
  ['{"receiveNotifications":false,"sound":true,"vibrate":true,"badge":true}', []],
  ['{"sound":false}', []],
  ['no json', ['sound', 'vibrate', 'badge']],
])('with the settings %s a message is told by %j', (stored, cues) => {
  vi.clearAllMocks()
  rest()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  platformStore.set('notification_settings', stored)
  notificationUtils.refreshSettings()
  for (const _ of [1, 2]) notificationUtils.playNewMessageNotification()
  notificationUtils.setBadgeNumber(3)
  const heard = { sound: host.playSound, vibrate: host.vibrate, badge: host.setBadge }
  const told = Object.entries(heard).filter(([, { mock }]) => mock.calls.length && mock.calls[0]![0] !== 0)
  expect(told.map(([cue]) => cue)).toEqual(cues)
  expect(host.playSound.mock.calls.length).toBeLessThan(2)
})

test("each sign-in finds the phone's settings, and signing out forgets them", () => {
  const ann = { userId: 'ann', token: 'a', imToken: 'i' }
  const receives = () => notificationUtils.getSettings().receiveNotifications
  platformStore.set('notification_settings', '{"receiveNotifications":false}')
  session.begin(ann)
  expect(receives()).toBe(false)
  session.end('signed-out')
  session.begin(ann)
  expect(receives()).toBe(true)
})

test('a clock that is put back silences nothing', () => {
  rest()
  notificationUtils.playNewMessageNotification()
  host.playSound.mockClear()
  vi.setSystemTime(Date.now() - 3600_000)
  vi.advanceTimersByTime(4000)
  notificationUtils.playNewMessageNotification()
  expect(host.playSound).toHaveBeenCalledOnce()
})
