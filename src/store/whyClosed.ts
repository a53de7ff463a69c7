import { type Conversation, ConversationType, cvk } from '@/cvk'
import { contactState } from './state'

/** Whether the user has left a group, or was removed. */
export const hasLeft = (groupId: string) => !cvk.getGroupMember(groupId, cvk.getUserId())

/** Why nothing can be written into a chat any more, once the phone knows its people. */
export function whyClosed({ type, target }: Conversation) {
  if (!contactState.selfUserInfo) return ''
  if (type === ConversationType.Group && hasLeft(target)) return '你已不在这个群，不能再发消息'
  return type === ConversationType.Single && cvk.getUserInfo(target).deleted ? '该用户已注销' : ''
}
