import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import type { ActivityPlan, ActivityRecord } from '@/api'
import { timeOf, timeText } from '@/components/timeAgo'
import { dayText, textsOf, withStart } from './activityTimes'
import { getCostTypeText } from './costTypes'
import { closedText, joinState } from './joinState'
import { changedIn } from './publish/form'

beforeAll(() => void vi.useFakeTimers({ now: timeOf('2025-06-01 09:00:00') }))
afterAll(() => void vi.useRealTimers())

const open = {
  isJoined: false,
  joinStatus: '' as const,
  currentParticipants: 3,
  maxParticipants: 10,
  registrationDeadline: '2025-06-01 12:00:00',
  status: 'approved' as const,
  startTime: '2025-06-01 14:00:00',
  endTime: null,
}
const times = { startTime: null, endTime: null, registrationDeadline: '' }

it.each([
  [{}, '我要报名', true],
  [{ isJoined: true, currentParticipants: 10 }, '已报名', false],
  [{ joinStatus: 'rejected' as const }, '报名未通过', false],
  [{ currentParticipants: 10 }, '人数已满', false],
  [{ registrationDeadline: '2025-06-01 09:00:00' }, '报名已截止', false],
  [{ registrationDeadline: 'soon' }, '我要报名', false],
  [{ status: 'cancelled' as const, isJoined: true }, '活动已取消', false],
  [{ status: 'ended' as const }, '活动已结束', false],
  [{ endAt: timeOf('2025-06-01 08:59:00'), isJoined: true }, '活动已结束', false],
])('offers to join as far as one can: %o', (changes, text, canJoin) => {
  expect(joinState({ ...open, ...changes } as ActivityRecord)).toEqual({ text, canJoin })
})

it.each([
  ['without a deadline', '', '2025-06-01 14:00:00', '2025-06-01 12:00:00'],
  ['with an earlier one', '2025-06-01 10:00:00', '2025-06-01 14:00:00', '2025-06-01 10:00:00'],
  ['with a later one', '2025-06-01 15:00:00', '2025-06-01 14:00:00', '2025-06-01 12:00:00'],
  ['over midnight', '', '2025-06-02 01:00:00', '2025-06-01 23:00:00'],
  ['when it begins within two hours', '', '2025-06-01 10:00:00', '2025-06-01 10:00:00'],
])('sets the deadline %s', (_, registrationDeadline, start, deadline) => {
  const times = { startTime: null, endTime: '2025-07-01 00:00:00', registrationDeadline }
  const { endTime, registrationDeadline: set } = withStart(times, start)
  expect(set).toBe(deadline)
  expect(timeOf(endTime) - timeOf(start)).toBe(4 * 3600_000)
})

it('leaves the times alone when there is no start', () => {
  const times = { startTime: 'x', endTime: 'y', registrationDeadline: 'z' }
  expect(withStart(times, '')).toEqual({ ...times, startTime: '' })
})

it('says days and costs as people do', () => {
  expect(dayText({ ...times, startTime: '2025-06-02 07:05:00' })).toBe('明天 07:05')
  expect(dayText({ ...times, startTime: '2025-06-07 07:05:00' })).toBe('6月7日 周六 07:05')
  expect(dayText(times)).toBe('长期活动')
  expect([4, 0, 8, undefined].map(getCostTypeText)).toEqual(['男A女免', '免费', '免费', '免费'])
})

it('goes by the instants of an activity that was written in another zone', () => {
  const startAt = timeOf('2025-06-01 21:00:00')
  const deadlineAt = timeOf('2025-06-01 08:00:00')
  const afar = { ...open, startAt, endAt: startAt + 1, deadlineAt } as ActivityRecord
  expect(dayText(afar)).toBe('今天 21:00')
  expect(textsOf(afar)).toEqual({
    startTime: timeText(startAt),
    endTime: null,
    registrationDeadline: timeText(deadlineAt),
  })
  expect(closedText(afar)).toBe('报名已截止')
})

it('changes a place as a whole', () => {
  const place = { meetingAddress: '北门', meetingLongitude: 116.1, meetingLatitude: 39.95 }
  const plan = { ...place, title: '散步' } as ActivityPlan
  expect(changedIn(plan, ['meetingAddress', 'meetingLatitude'])).toEqual(place)
})

it('changes all times together, so that none is left of another plan', () => {
  const times = {
    isLongTerm: false,
    startTime: '2025-06-15 08:00:00',
    endTime: '2025-06-15 12:00:00',
    registrationDeadline: '2025-06-15 06:00:00',
  }
  expect(changedIn({ ...times, title: '散步' } as ActivityPlan, ['endTime'])).toEqual(times)
})
