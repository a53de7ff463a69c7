import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ActivityPlan, ActivityRecord } from '@/api'
import { activityApi } from '@/api/activities'
import { timeOf } from '@/components/timeAgo'
import { openInPhone } from '../openInPhone'
import ActivityPublishPage from './ActivityPublishPage.vue'

beforeEach(() => void vi.useFakeTimers({ now: timeOf('2025-06-01 09:00:00'), toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())

/** A hike on the server, and a phone that has opened it to change it. */
async function edit() {
  let saved = {
    id: 7,
    title: '看日出',
    content: '带水',
    categoryId: 1,
    meetingAddress: '苹果园地铁站',
    meetingLongitude: 116.17,
    meetingLatitude: 39.92,
    activityAddress: '香山公园',
    activityLongitude: 116.18,
    activityLatitude: 39.99,
    maxParticipants: 8,
    isLongTerm: false,
    startTime: '2025-06-02 08:00:00',
    endTime: null,
    registrationDeadline: '2025-06-01 08:00:00',
    costType: 7,
    pigeonFee: '0',
    images: [],
    video: '',
  } as Partial<ActivityRecord> as ActivityRecord
  const update = vi.fn(async (plan: ActivityPlan) => void Object.assign(saved, plan))
  vi.spyOn(activityApi, 'updateActivity').mockImplementation(update as never)
  vi.spyOn(activityApi, 'getActivityDetail').mockImplementation(async () => ({
    code: 200,
    msg: '',
    data: structuredClone(saved),
  }))
  const phone = await openInPhone(ActivityPublishPage, { id: '7', mode: 'edit' })
  const write = (field: string, words: string) => phone.top().get(`[placeholder^="${field}"]`).setValue(words)
  const save = async () => {
    await phone.top().get('form').trigger('submit')
    await phone.settled()
  }
  return {
    saved: () => saved,
    elsewhere: (changes: object) => (saved = { ...saved, ...changes }),
    write,
    save,
  }
}

it('leaves alone what the organiser has changed on another phone since the page opened', async () => {
  const { saved, elsewhere, write, save } = await edit()
  const meeting = { meetingAddress: '八大处', meetingLongitude: 116.17, meetingLatitude: 39.95 }
  elsewhere({ ...meeting, endTime: '2025-06-02 20:00:00' })
  await write('请填写活动名称', '看日落')
  await save()
  expect(saved()).toMatchObject({ ...meeting, title: '看日落', endTime: '2025-06-02 20:00:00' })
  expect(saved()).toMatchObject({ startAt: timeOf('2025-06-02 08:00:00'), activityAddress: '香山公园' })
})
