import { beforeEach, expect, it, vi } from 'vitest'
import type { ActivityRecord } from '@/api'
import { activityApi } from '@/api/activities'
import { AppError } from '@/base/errors'
import { topPage } from '@/host/pages'
import { openInPhone } from '../openInPhone'
import ActivityDetailPage from './ActivityDetailPage.vue'

const person = { userId: 'gu', avatar: '', displayName: '顾南', verified: false, gender: 0, age: null }
const activity = (currentParticipants: number, isJoined = false, changes: Partial<ActivityRecord> = {}) => ({
  code: 200,
  msg: '',
  data: {
    id: 1,
    title: '看日出',
    content: '带水',
    images: [],
    video: '',
    creator: person,
    participants: [],
    startTime: '2099-01-01 08:00:00',
    registrationDeadline: '2099-01-01 06:00:00',
    status: 'approved',
    joinStatus: '',
    maxParticipants: 3,
    currentParticipants,
    isJoined,
    ...changes,
  } as Partial<ActivityRecord> as ActivityRecord,
})

beforeEach(() => {
  const data = { result: [], total: 0 }
  vi.spyOn(activityApi, 'getMessageList').mockResolvedValue({ code: 200, msg: '', data })
})

it('says that it is full when somebody else was faster', async () => {
  vi.spyOn(activityApi, 'getActivityDetail').mockResolvedValueOnce(activity(2)).mockResolvedValue(activity(3))
  vi.spyOn(activityApi, 'joinActivity').mockRejectedValue(new AppError(400, '人数已满'))
  const phone = await openInPhone(ActivityDetailPage, { id: '1' })
  await phone.tap('我要报名')
  expect(phone.top().get('.join').text()).toBe('人数已满')
})

it.each([
  ['just now', false],
  ['while its user was away', true],
])('lets nobody sign up for terms that were changed %s before they agree', async (_, isAway) => {
  const moved = { pigeonFee: '888', startTime: '2099-01-08 08:00:00' }
  const join = vi.spyOn(activityApi, 'joinActivity').mockReset().mockResolvedValue({})
  const read = vi.spyOn(activityApi, 'getActivityDetail').mockReset().mockResolvedValue(activity(1))
  const phone = await openInPhone(ActivityDetailPage, { id: '1' })
  read.mockResolvedValue(activity(1, false, moved))
  if (isAway) {
    topPage()!.run('renew')
    await phone.settled()
  }
  // The second half of a double tap agrees to nothing.
  await phone.tap('我要报名')
  await phone.tap('我要报名')
  expect(join).not.toHaveBeenCalled()
  expect(phone.screen.text()).toContain('鸽子费: ¥888.00\n活动开始时间: ')
  join.mockImplementation(async () => {
    read.mockResolvedValue(activity(2, true, { ...moved, joinStatus: 'pending' }))
    return {}
  })
  await phone.tap('仍要报名')
  expect(join).toHaveBeenCalledOnce()
  expect(phone.screen.text()).toContain('报名成功')
  expect(phone.top().get('.join').text()).toContain('报名待审核')
})

it('shows on return that the user has signed up on another phone', async () => {
  vi.spyOn(activityApi, 'getActivityDetail')
    .mockResolvedValueOnce(activity(1))
    .mockResolvedValue(activity(2, true))
  const phone = await openInPhone(ActivityDetailPage, { id: '1' })
  expect(phone.top().get('.join').text()).toBe('我要报名')
  topPage()!.run('renew')
  await phone.settled()
  expect(phone.top().get('.join').text()).toBe('已报名')
})
