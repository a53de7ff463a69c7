import { expect, it, vi } from 'vitest'
import type { ActivityRecord } from '@/api'
import { activityApi } from '@/api/activities'
import { AppError } from '@/base/errors'
import { openInPhone } from '../openInPhone'
import ActivityDetailPage from './ActivityDetailPage.vue'

const person = { userId: 'gu', avatar: '', displayName: '顾南', verified: false, gender: 0, age: null }
const activity = (currentParticipants: number) => ({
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
  } as Partial<ActivityRecord> as ActivityRecord,
})

it('says that it is full when somebody else was faster', async () => {
  vi.spyOn(activityApi, 'getMessageList').mockResolvedValue({
    code: 200,
    msg: '',
    data: { records: [], total: 0 },
  } as never)
  vi.spyOn(activityApi, 'getActivityDetail').mockResolvedValueOnce(activity(2)).mockResolvedValue(activity(3))
  vi.spyOn(activityApi, 'joinActivity').mockRejectedValue(new AppError(400, '人数已满'))
  const phone = await openInPhone(ActivityDetailPage, { id: '1' })
  await phone.tap('我要报名')
  expect(phone.top().get('.join').text()).toBe('人数已满')
})
