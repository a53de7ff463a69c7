import type { ActivityInstants, ActivityPlan, ActivityRecord } from '@/api'
import { textsOf } from '../activityTimes'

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

/** As it stands in the form that changes it. */
export function formOf(activity: ActivityRecord): Form {
  const known = Object.keys(blankPlan()).map((name) => [name, activity[name as keyof ActivityPlan]])
  return {
    ...Object.fromEntries(known),
    ...textsOf(activity),
    maxParticipants: String(activity.maxParticipants),
  }
}

type Media = Pick<ActivityPlan, 'images' | 'video'>

/** What the server is told of a form. */
export function planOf(form: Form, { images, video }: Media): ActivityPlan {
  return {
    ...form,
    title: form.title.trim(),
    content: form.content.trim(),
    maxParticipants: Number(form.maxParticipants),
    pigeonFee: form.pigeonFee || '0',
    images,
    video,
  }
}

/** What makes sense only together: a place with its position, and all times. */
const wholes = [/^meeting/, /^activity/, /Time$|^isLongTerm$|^registrationDeadline$/]

/** What is to be sent when the user has changed the fields of these names. */
export function changedIn(plan: ActivityPlan, names: string[]): Partial<ActivityPlan> {
  const changed = wholes.filter((whole) => names.some((name) => whole.test(name)))
  const isChanged = (name: string) => names.includes(name) || changed.some((whole) => whole.test(name))
  return Object.fromEntries(Object.entries(plan).filter(([name]) => isChanged(name)))
}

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
