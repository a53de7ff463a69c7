import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { conferenceApi, type NewConference } from '@/api'
import { timeOf } from '@/components/timeAgo'
import { cvk, EventType } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { useNewConference } from './useNewConference'

const MINUTE = 60_000
/** The phone is three minutes ahead of the server. */
const AHEAD = 3 * MINUTE

beforeEach(() => {
  vi.useFakeTimers({ now: timeOf('2026-03-07 09:03:00') })
  installImDouble({ getServerDeltaTime: () => -AHEAD })
  if (!cvk.isInitialized) cvk.init()
  cvk.eventEmitter.emit(EventType.ConnectionStatusChanged, 1)
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

it('lasts an hour unless told otherwise, and is the same meeting when it is asked for again', async () => {
  const asked: NewConference[] = []
  vi.spyOn(conferenceApi, 'createConference').mockImplementation(async (info) => `${asked.push(info)}`)
  const { form, endTime, actionEnable, create } = useNewConference(false)
  form.title = '早会'
  expect(endTime.value).toBe('2026-03-07 10:00:00')
  await vi.advanceTimersByTimeAsync(5 * MINUTE)
  expect(endTime.value).toBe('2026-03-07 10:05:00')

  await create()
  await vi.advanceTimersByTimeAsync(2 * MINUTE)
  await create()
  expect(asked[1]).toEqual(asked[0])
  expect(asked[0]!.startTime * 1000).toBe(timeOf('2026-03-07 09:05:00'))

  // Whoever comes back to a form that failed makes another one.
  await vi.advanceTimersByTimeAsync(60 * MINUTE)
  expect(endTime.value).toBe('2026-03-07 11:07:00')
  expect(actionEnable.value).toBe(true)
})

it('follows the start that was chosen until its end is chosen too', () => {
  const { form, endTime, check } = useNewConference(true)
  expect(endTime.value).toBe('')
  form.startTime = '2026-03-08 14:00:00'
  expect(endTime.value).toBe('2026-03-08 15:00:00')
  form.endTime = '2026-03-08 18:00:00'
  check()
  form.startTime = '2026-03-08 16:00:00'
  expect(endTime.value).toBe('2026-03-08 18:00:00')
})
