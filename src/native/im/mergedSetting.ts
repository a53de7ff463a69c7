import { mergedLines, mergedLists } from '@/base/mergedList'

/** Holds what the user has noted about people, as a text of any lines. */
const FRIEND_REMARK = 'veyraIslandFriendRemark'

/**
 * What one phone has made of the setting `was`, put into what another one has made of it. Undefined for values of which
 * one takes the other's place.
 */
export const mergedSetting = (scope: string, is: string, was: string, wanted: string) =>
  scope === FRIEND_REMARK ? mergedLines(is, was, wanted) : mergedLists(is, was, wanted)
