import { computed } from 'vue'
import { contactState } from './state'

const remarks = computed(
  () => new Map(contactState.friendList.map(({ uid, friendAlias }) => [uid, friendAlias])),
)

/** What the user calls somebody: friends by the name that the user gave them, on every page. */
export const calledName = ({ userId, displayName }: { userId: string; displayName: string }) =>
  remarks.value.get(userId) || displayName
