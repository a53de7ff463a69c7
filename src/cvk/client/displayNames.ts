/*
 * Picks a user's name: in a group the alias there, then the friend alias, the display name, and
 * last the id in angle brackets; empty strings are passed over like missing ones.
 */
import type { UserInfo } from '../model/UserInfo'
import { proto } from '../proto'

const getUserDisplayNameEx = ({ friendAlias, displayName, uid }: UserInfo) =>
  friendAlias || displayName || `<${uid}>`

const getGroupMemberDisplayNameEx = (user: UserInfo) => user.groupAlias || getUserDisplayNameEx(user)

export const displayNames = {
  getUserDisplayName: (userId: string) => getUserDisplayNameEx(proto.getUserInfo(userId)),
  getUserDisplayNameEx,
  /** The name in the group comes first. */
  getGroupMemberDisplayName: (groupId: string, userId: string) =>
    getGroupMemberDisplayNameEx(proto.getUserInfo(userId, false, groupId)),
  getGroupMemberDisplayNameEx,
}
