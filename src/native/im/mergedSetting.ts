import { mergedList, mergedLists } from '@/base/mergedList'

/** Holds what the user has noted about people, as a text of any lines. */
const FRIEND_REMARK = 'veyraIslandFriendRemark'

const linesOf = (text: string) => (text ? text.split('\n') : [])

/**
 * What one phone has made of the setting `was`, put into what another one has made of it. Undefined for values of which
 * one takes the other's place.
 */
export function mergedSetting(scope: string, is: string, was: string, wanted: string): string | undefined {
  if (scope !== FRIEND_REMARK) return mergedLists(is, was, wanted)
  return mergedList(linesOf(is), linesOf(was), linesOf(wanted)).join('\n')
}
