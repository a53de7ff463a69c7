import type { ActivityRecord } from '@/api'
import { timeOf } from '@/components/timeAgo'
import { now } from '@/store/now'

type Known = Pick<
  ActivityRecord,
  'isJoined' | 'joinStatus' | 'currentParticipants' | 'maxParticipants' | 'registrationDeadline' | 'status'
>

/** What the button of an activity says, and whether one can sign up. */
export function joinState(activity: Known): { text: string; canJoin: boolean } {
  const { currentParticipants, maxParticipants, registrationDeadline, status } = activity
  if (activity.isJoined) return { text: '已报名', canJoin: false }
  if (activity.joinStatus === 'rejected') return { text: '报名未通过', canJoin: false }
  if (status === 'ended' || status === 'cancelled') return { text: '报名已截止', canJoin: false }
  if (currentParticipants >= maxParticipants) return { text: '人数已满', canJoin: false }
  const deadline = timeOf(registrationDeadline)
  if (now() >= deadline) return { text: '报名已截止', canJoin: false }
  return { text: '我要报名', canJoin: now() < deadline }
}
