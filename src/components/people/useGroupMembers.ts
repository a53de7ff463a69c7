import { onScopeDispose, type ShallowRef, shallowRef } from 'vue'
import { cvk, EventType } from '@/cvk'
import { store } from '@/store'
import { beforeFrame } from '@/store/frame'
import { useEvent } from '../useEvent'

/** What is read of a group's members, and read again when they change: once a frame, however many do. */
export function useMembers<T>(groupId: string, read: () => T): Readonly<ShallowRef<T>> {
  const members = shallowRef(read())
  let isOver = false
  const readAgain = () => {
    if (!isOver) members.value = read()
  }
  useEvent(cvk.eventEmitter, EventType.UserInfosUpdate, () => beforeFrame(readAgain))
  useEvent(cvk.eventEmitter, EventType.GroupMembersUpdate, (id) => id === groupId && beforeFrame(readAgain))
  onScopeDispose(() => (isOver = true))
  return members
}

/** All members of a group, in its order. */
export const useGroupMembers = (groupId: string) =>
  useMembers(groupId, () => store.getGroupMemberUserInfos(groupId))
