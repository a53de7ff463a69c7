import { onScopeDispose, shallowRef } from 'vue'
import { cvk, EventType } from '@/cvk'
import { store } from '@/store'
import { beforeFrame } from '@/store/frame'
import { useEvent } from '../useEvent'

/** A group's members in their order, as the phone knows them; however many change, the list is read once a frame. */
export function useGroupMembers(groupId: string) {
  const members = shallowRef(store.getGroupMemberUserInfos(groupId))
  let isOver = false
  const read = () => {
    if (!isOver) members.value = store.getGroupMemberUserInfos(groupId)
  }
  useEvent(cvk.eventEmitter, EventType.UserInfosUpdate, () => beforeFrame(read))
  useEvent(cvk.eventEmitter, EventType.GroupMembersUpdate, (id) => id === groupId && beforeFrame(read))
  onScopeDispose(() => (isOver = true))
  return members
}
