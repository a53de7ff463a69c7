import { type ShallowRef, shallowRef } from 'vue'
import { cvk, EventType } from '@/cvk'
import { useEvent } from '../useEvent'

const events = [
  EventType.ConnectionStatusChanged,
  EventType.UserInfosUpdate,
  EventType.FriendListUpdate,
  EventType.FriendRequestUpdate,
  EventType.SettingUpdate,
] as const

/** What the phone knows of people, read at once and again whenever it learns more. */
export function useKnown<T>(read: () => T): Readonly<ShallowRef<T>> {
  const known = shallowRef(read())
  const look = () => void (known.value = read())
  for (const event of events) useEvent(cvk.eventEmitter, event, look)
  return known
}
