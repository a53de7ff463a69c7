import { type ShallowRef, shallowRef } from 'vue'
import { type ClientEvents, cvk, EventType, NullUserInfo, UserInfo } from '@/cvk'
import { useEvent } from '../useEvent'

const events = [
  EventType.ConnectionStatusChanged,
  EventType.UserInfosUpdate,
  EventType.FriendListUpdate,
  EventType.FriendRequestUpdate,
  EventType.SettingUpdate,
] as const

/** What the phone knows, of people unless other events are named: read at once and again whenever it learns more. */
export function useKnown<T>(
  read: () => T,
  when: readonly (keyof ClientEvents)[] = events,
): Readonly<ShallowRef<T>> {
  const known = shallowRef(read())
  const look = () => void (known.value = read())
  for (const event of when) useEvent(cvk.eventEmitter, event, look)
  return known
}

/** Somebody's record; its texts are empty as long as the phone doesn't know them. */
export const usePerson = (userId: string) =>
  useKnown(() => {
    const user = cvk.getUserInfo(userId)
    return user instanceof NullUserInfo ? Object.assign(new UserInfo(), { uid: userId }) : user
  })
