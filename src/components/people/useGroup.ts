import { ref, watch } from 'vue'
import { CHAT_LIST } from '@/app/routes'
import { ConnectionStatus, cvk, EventType, GroupMemberType, GroupType } from '@/cvk'
import { isLoading, onHide, onShow, switchTab, toast } from '@/host'
import { groupExtraOf } from '@/store'
import { useKnown } from './useKnown'

const { Manager, Owner } = GroupMemberType
const events = [
  EventType.ConnectionStatusChanged,
  EventType.GroupInfosUpdate,
  EventType.GroupMembersUpdate,
] as const

/** In a group of this way of joining only managers add members. */
const BY_MANAGERS = 2

/** A group as the phone knows it now, and what the user may do there. */
function read(groupId: string) {
  const info = cvk.getGroupInfo(groupId)
  const extra = groupExtraOf(info)
  const me = cvk.getGroupMember(groupId, cvk.getUserId())
  const isOwner = me?.type === Owner
  const isManager = isOwner || me?.type === Manager
  const isGuarded = info.type === GroupType.Restricted && info.joinType === BY_MANAGERS
  return {
    info,
    name: info.remark || info.name,
    extra,
    /** the user's own membership, if there is one */
    me,
    /** why there is none */
    whyOut: me ? '' : info.deleted ? '该群已解散' : '你已不在这个群',
    isOwner,
    isManager,
    /** Name and category are everybody's where the group says so. */
    mayName: isManager || (!!me && extra.limitChangeName === false),
    mayInvite: !!me && (isManager || !isGuarded),
  }
}

/** A group that the user is in. Whoever is removed, or whose group is gone, hears that and comes back to the chats. */
export function useGroup(groupId: string) {
  const group = useKnown(() => read(groupId), events)
  const isShown = ref(false)
  onShow(() => (isShown.value = true))
  onHide(() => (isShown.value = false))
  const isOut = () => {
    const isKnown = cvk.getConnectionStatus() === ConnectionStatus.ConnectionStatusConnected
    // Whoever leaves by themselves hears of it from what they wait for.
    return !!groupId && isShown.value && isKnown && !group.value.me && !isLoading()
  }
  watch(isOut, (is) => {
    if (!is) return
    toast(group.value.whyOut)
    void switchTab(CHAT_LIST)
  })
  return group
}

export type Group = ReturnType<typeof useGroup>
