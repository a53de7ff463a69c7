import type { Database } from 'libsql'
import { recordIn } from '../../src/base/recordIn'
import { type GroupRow, MemberType, SettingScope } from '../../src/native/im/protocol'
import { allIds, first } from '../base/sql'

/** Undefined for somebody who isn't a member. */
export function memberType(db: Database, groupId: string, userId: string): number | undefined {
  return first<{ type: number }>(
    db,
    'SELECT type FROM member WHERE groupId = ? AND memberId = ?',
    groupId,
    userId,
  )?.type
}

export function isManager(db: Database, groupId: string, userId: string) {
  const type = memberType(db, groupId, userId)
  return type === MemberType.Manager || type === MemberType.Owner
}

/** What the app keeps in a group's extra text. */
export const extraOf = ({ extra }: Pick<GroupRow, 'extra'>): Record<string, unknown> => recordIn(extra)

/** Managers name a group and say what kind it is, the other members when the group lets them. */
export function mayName(db: Database, group: Pick<GroupRow, 'target' | 'extra'>, userId: string) {
  if (isManager(db, group.target, userId)) return true
  return memberType(db, group.target, userId) !== undefined && extraOf(group).limitChangeName === false
}

/** Whether a member may send to the group now: single members can be muted, and the whole group. */
export function maySpeak(db: Database, groupId: string, userId: string) {
  const type = memberType(db, groupId, userId)
  if (type === undefined || type === MemberType.Muted) return false
  if (type !== MemberType.Normal) return true
  return !first<{ mute: number }>(db, 'SELECT mute FROM grp WHERE target = ?', groupId)?.mute
}

export function memberIds(db: Database, groupId: string) {
  return allIds(db, 'SELECT memberId AS id FROM member WHERE groupId = ? ORDER BY place', groupId)
}

/** Whether those who run the group have put somebody out of it. */
export function wasRemoved(db: Database, groupId: string, userId: string) {
  const sql = 'SELECT 1 FROM leaver WHERE groupId = ? AND memberId = ? AND removed = 1'
  return !!first(db, sql, groupId, userId)
}

/** Whether `userId` has put `otherId` on the blacklist. */
export function isBlocked(db: Database, userId: string, otherId: string) {
  return !!first(
    db,
    'SELECT 1 FROM block WHERE userId = ? AND blockedId = ? AND blocked = 1',
    userId,
    otherId,
  )
}

export function blockedIds(db: Database, userId: string) {
  return allIds(db, 'SELECT blockedId AS id FROM block WHERE userId = ? AND blocked = 1', userId)
}

/** Who has put somebody on the blacklist. */
export function blockerIds(db: Database, userId: string) {
  return allIds(db, 'SELECT userId AS id FROM block WHERE blockedId = ? AND blocked = 1', userId)
}

/** Whose posts somebody doesn't see in lists: the blocked, and those that they aren't interested in. */
export function unseenAuthors(db: Database, userId: string) {
  const sql = `SELECT key AS id FROM setting WHERE userId = ? AND scope = '${SettingScope.NotInterested}' AND value = 'true'`
  return [...blockedIds(db, userId), ...allIds(db, sql, userId)]
}

export function isFriend(db: Database, userId: string, otherId: string) {
  return !!first(db, 'SELECT 1 FROM friend WHERE userId = ? AND friendId = ? AND gone = 0', userId, otherId)
}

export function friendIds(db: Database, userId: string) {
  return allIds(db, 'SELECT friendId AS id FROM friend WHERE userId = ? AND gone = 0', userId)
}

/** Who of these people is a friend. */
export function friendsAmong(db: Database, userId: string, people: Iterable<string>) {
  return allIds(
    db,
    `SELECT friendId AS id FROM friend
     WHERE userId = ? AND friendId IN (SELECT value FROM json_each(?)) AND gone = 0`,
    userId,
    JSON.stringify([...people]),
  )
}

/** Who receives what a channel sends. */
export function listenerIds(db: Database, channelId: string) {
  return allIds(db, 'SELECT userId AS id FROM listener WHERE channelId = ? AND listened = 1', channelId)
}

/** Who is in a chatroom. */
export function visitorIds(db: Database, chatroomId: string) {
  return allIds(db, 'SELECT DISTINCT userId AS id FROM visitor WHERE chatroomId = ?', chatroomId)
}
