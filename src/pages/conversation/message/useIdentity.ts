import { ref } from 'vue'
import { logAt } from '@/base/log'
import { onConnected } from '@/components/onConnected'
import { useEvent } from '@/components/useEvent'
import { cvk, EventType } from '@/cvk'
import { groupIdentityCache } from '@/services/GroupIdentityCache'
import { type ListedMessage, roleNames } from '@/store'

/** What the sender is in the group: a title of their own, a role, or an identity that the group gave. */
export function useIdentity({ conversation: { target }, from }: ListedMessage, inGroup: boolean) {
  const text = ref('')
  if (!inGroup) return text

  let newest = 0
  async function look() {
    const mine = ++newest
    const member = cvk.getGroupMember(target, from)
    const found =
      (member && (titleIn(member.extra) || roleNames[member.type])) ||
      (member ? await groupIdentityCache.getUserIdentity(target, from) : '')
    if (mine === newest) text.value = found
  }
  void look()
  onConnected(look)
  useEvent(cvk.eventEmitter, EventType.GroupMembersUpdate, (groupId: string) => {
    if (groupId === target) void look()
  })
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
