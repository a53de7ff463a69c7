import type { ActivityRecord } from '@/api'
import { textsOf } from './activityTimes'
import { getCostTypeText } from './costTypes'

type Fact = [label: string, value: string | null | undefined]

/** What the page says of an activity, line by line. */
export function factsOf(activity: ActivityRecord): Fact[] {
  const times = textsOf(activity)
  return [
    ['集合地点', activity.meetingAddress],
    ['活动地点', activity.activityAddress],
    ['活动分类', activity.categoryName],
    ['鸽子费', `¥${(Number(activity.pigeonFee) || 0).toFixed(2)}`],
    ['费用类型', getCostTypeText(activity.costType)],
    ['活动人数', `已报名${activity.currentParticipants}人,共${activity.maxParticipants}人`],
    ['报名截止时间', times.registrationDeadline],
    ['活动开始时间', times.startTime ?? '长期活动'],
    ['活动结束时间', times.endTime],
  ]
}

/** Nobody agrees to these by signing up. */
const passing = ['活动人数', '报名截止时间']

const termsOf = (activity: ActivityRecord): Fact[] => [
  ['活动名称', activity.title],
  ...factsOf(activity).filter(([label]) => !passing.includes(label)),
  // The longest comes last.
  ['活动介绍', activity.content],
]

/** What is no longer as somebody has read it, as it is now. */
export function changedTerms(read: ActivityRecord, newest: ActivityRecord) {
  const known = new Map(termsOf(read))
  return termsOf(newest).filter(([label, value]) => known.get(label) !== value)
}
