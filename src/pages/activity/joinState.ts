import type { ActivityRecord } from '@/api'
import { now } from '@/store/now'
import { timesOf } from './activityTimes'

/** Whether it is over, in a word; "" for one that takes place. */
export function overText(activity: ActivityRecord) {
  if (activity.status === 'cancelled') return '已取消'
  return activity.status === 'ended' || now() >= timesOf(activity).end ? '已结束' : ''
}

/** Why nobody can sign up any more; "" while they can. */
export function closedText(activity: ActivityRecord) {
  const over = overText(activity)
  if (over) return `活动${over}`
  if (activity.currentParticipants >= activity.maxParticipants) return '人数已满'
  return now() >= timesOf(activity).deadline ? '报名已截止' : ''
}

export const signUpTexts = { pending: '报名待审核', approved: '报名已通过', rejected: '报名未通过' }

/** What stands beside "已报名" while the organiser has yet to decide. */
export const waitingText = ({ joinStatus }: ActivityRecord) =>
  joinStatus === 'pending' ? signUpTexts[joinStatus] : ''

/** What the button of an activity says, and whether one can sign up. */
export function joinState(activity: ActivityRecord): { text: string; canJoin: boolean } {
  if (!overText(activity)) {
    if (activity.isJoined) return { text: '已报名', canJoin: false }
    if (activity.joinStatus === 'rejected') return { text: signUpTexts.rejected, canJoin: false }
  }
  const closed = closedText(activity)
  return { text: closed || '我要报名', canJoin: !closed && now() < timesOf(activity).deadline }
}
