import { computed } from 'vue'
import { cvk, ConnectionStatus, EventType } from '@/cvk'
import { hasLeft } from '@/store/whyClosed'
import { useKnown } from '../people/useKnown'

const events = [
  EventType.ConnectionStatusChanged,
  EventType.GroupInfosUpdate,
  EventType.GroupMembersUpdate,
] as const

/** Whether the user is in a group: as the IM client knows it, and until it does, as the app server said. */
export function useMembership(groupId: string, otherwise = () => false) {
  const known = useKnown(() => {
    const isKnown = cvk.getConnectionStatus() === ConnectionStatus.ConnectionStatusConnected
    return !hasLeft(groupId) || (isKnown ? false : undefined)
  }, events)
  return computed(() => known.value ?? otherwise())
}
