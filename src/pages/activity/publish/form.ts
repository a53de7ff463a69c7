import type { ActivityInstants, ActivityPlan } from '@/api'

/** As it is typed; pictures and film are beside it. */
export type Form = Omit<ActivityPlan, 'maxParticipants' | 'images' | 'video' | keyof ActivityInstants> & {
  maxParticipants: string
}

export const blankPlan = (): Form => ({
  title: '',
  content: '',
  categoryId: 0,
  meetingAddress: '',
  meetingLongitude: 0,
  meetingLatitude: 0,
  activityAddress: '',
  activityLongitude: 0,
  activityLatitude: 0,
  maxParticipants: '',
  isLongTerm: false,
  startTime: null,
  endTime: null,
  registrationDeadline: '',
  costType: 0,
  pigeonFee: '',
})

/** The first thing that is missing, in words. */
export function missingIn(form: Form): string {
  const wanted: [unknown, string][] = [
    [form.title.trim(), '请填写活动名称'],
    [form.categoryId, '请选择活动类型'],
    [form.meetingAddress.trim(), '请选择集合地点'],
    [form.activityAddress.trim(), '请填写活动地点'],
    [Number(form.maxParticipants) > 0, '请填写活动人数'],
    [form.costType, '请选择费用类型'],
    [form.registrationDeadline, '请选择报名截止时间'],
    [form.isLongTerm || form.startTime, '请选择活动开始时间或勾选长期活动'],
    [form.content.trim(), '请填写活动介绍'],
  ]
  return wanted.find(([isThere]) => !isThere)?.[1] ?? ''
}
