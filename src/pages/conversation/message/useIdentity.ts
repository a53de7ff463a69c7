import { ref } from 'vue'
import { logAt } from '@/base/log'
import { cvk } from '@/cvk'
import { groupIdentityCache } from '@/services/GroupIdentityCache'
import { type ListedMessage, roleNames } from '@/store'

/** What the sender is in the group: a title of their own, a role, or an identity that the group gave. */
export function useIdentity({ conversation, from }: ListedMessage, inGroup: boolean) {
  const text = ref('')
  const member = inGroup && cvk.getGroupMember(conversation.target, from)
  if (!member) return text
  text.value = titleIn(member.extra) || roleNames[member.type] || ''
  if (!text.value) {
    groupIdentityCache.getUserIdentity(conversation.target, from).then((identity) => (text.value = identity))
  }
  return text
}

function titleIn(extra: string): string {
  if (!extra) return ''
  try {
    return JSON.parse(extra).title ?? ''
  } catch {
    logAt('warn', __AT__, '解析群成员身份信息失败')
    return ''
  }
}
