import { cvk, NullUserInfo } from '@/cvk'
import { followPeople } from './people'

interface Told {
  /** empty when the account is closed */
  userId: string
  displayName: string
  avatar?: string
}

/**
 * What a page shows of somebody of whom the app server has told it. Of friends, and of the user, the phone always has
 * the newest; of strangers the server's answer is newer. The name that the user gave them comes first: it is to be seen
 * here alone, and what others get to read has people's own names.
 */
export function asKnown({ userId, displayName, avatar = '' }: Told) {
  followPeople()
  const isClose = !!userId && (userId === cvk.getUserId() || cvk.isMyFriend(userId))
  const person = isClose && cvk.getUserInfo(userId)
  const now = person && !(person instanceof NullUserInfo) ? person : { displayName, portrait: avatar }
  return { name: cvk.getFriendAlias(userId) || now.displayName, avatar: now.portrait }
}

/** What the user calls somebody. */
export const calledName = (person: Told) => asKnown(person).name

/** The same of a group, which the phone knows while the user is in it. */
export function groupAsKnown({ gid: target, name, avatar }: { gid: string; name: string; avatar: string }) {
  followPeople()
  if (!cvk.getGroupMember(target, cvk.getUserId())) return { target, name, portrait: avatar }
  const group = cvk.getGroupInfo(target)
  return { target, name: group.remark || group.name, portrait: group.portrait }
}
