import { session } from '@/base/session'
import { type Conversation, ConversationType, cvk, EventType } from '@/cvk'
import { contactState } from './state'

/** Groups into which the app server has let the user, until the IM client hears of it. */
const entered = new Set<string>()
cvk.eventEmitter.on(EventType.GroupMembersUpdate, (groupId) => void entered.delete(groupId))
session.attach({ end: () => entered.clear() })

/** Does what lets the user into a group. The IM client may hear of it before that has an answer, and of its end too. */
export async function entering<Answer>(groupId: string, enter: () => Promise<Answer>) {
  let isHeard = false
  const hear = (changed: string) => void (isHeard ||= changed === groupId)
  cvk.eventEmitter.on(EventType.GroupMembersUpdate, hear)
  try {
    const answer = await enter()
    if (!isHeard) entered.add(groupId)
    return answer
  } finally {
    cvk.eventEmitter.off(EventType.GroupMembersUpdate, hear)
  }
}

/** Whether the user isn't in a group any more. */
export const hasLeft = (groupId: string) =>
  !cvk.getGroupMember(groupId, cvk.getUserId()) && !entered.has(groupId)

/** Why nothing can be written into a chat any more, once the phone knows its people. */
export function whyClosed({ type, target }: Conversation) {
  if (!contactState.selfUserInfo) return ''
  if (type === ConversationType.Group && hasLeft(target)) {
    return cvk.getGroupInfo(target).deleted ? '该群已解散' : '你已不在这个群，不能再发消息'
  }
  return type === ConversationType.Single && cvk.getUserInfo(target).deleted ? '该用户已注销' : ''
}
