import type { Database } from 'libsql'
import {
  type BlockRow,
  type ChannelRow,
  type ConversationKey,
  ConversationType,
  type FriendRow,
  type GroupRow,
  type MemberRow,
  type RequestRow,
  type Rows,
  type SettingRow,
  type UserRow,
} from '../../src/native/im/protocol'
import { FILE_HELPER } from '../accounts/users'
import { all, allIds } from '../base/sql'

/**
 * All that a user may know beside conversations and messages. The people, groups and channels of the user's
 * conversations are known too, and `senders`, who wrote the messages that come along.
 */
export function peopleRows(
  db: Database,
  me: string,
  conversations: ConversationKey[],
  senders: Iterable<string>,
): Omit<Rows, 'conversations' | 'messages'> {
  const targets = (type: number) => conversations.filter((it) => it.type === type).map((it) => it.target)
  const friends = friendRows(db, me)
  const requests = requestRows(db, me)
  const blocks = blockRows(db, me)
  const members = all<MemberRow>(
    db,
    `SELECT ${memberFields} FROM member WHERE groupId IN (SELECT groupId FROM member WHERE memberId = ?)
     ORDER BY place`,
    me,
  )
  const listened = allIds(db, 'SELECT channelId AS id FROM listener WHERE userId = ? AND listened = 1', me)
  const met = new Set([me, ...targets(ConversationType.Single), ...senders])
  for (const { uid } of [...friends, ...blocks]) met.add(uid)
  for (const { target } of requests) met.add(target)
  for (const { memberId } of members) met.add(memberId)
  return {
    users: userRows(db, me, met),
    friends,
    requests,
    blocks,
    settings: settingRows(db, me),
    groups: groupRows(db, me, [...members.map((row) => row.groupId), ...targets(ConversationType.Group)]),
    members,
    channels: channelRows(db, me, [...listened, ...targets(ConversationType.Channel)]),
  }
}

// Each of the following gives the rows as the viewer may see them. With `since` only those changed since then.

/** Only one's own row tells how to reach somebody outside the app; without a viewer none does. */
export function userRows(db: Database, viewer: string, ids: Iterable<string>): UserRow[] {
  return all<UserRow>(
    db,
    `SELECT id AS uid, veyraId AS name, displayName, gender, portrait,
       iif(id = ?, coalesce(phone, ''), '') AS mobile, iif(id = ?, email, '') AS email,
       iif(id = ?, address, '') AS address, social, extra, type, deleted, updateDt, v
     FROM user WHERE id IN (SELECT value FROM json_each(?))`,
    viewer,
    viewer,
    viewer,
    list(ids),
  )
}

/** The file helper is everybody's friend. */
export function friendRows(db: Database, me: string, since = 0): FriendRow[] {
  const rows = all<Stored<FriendRow, 'gone'>>(
    db,
    'SELECT friendId AS uid, alias, gone, v FROM friend WHERE userId = ? AND v >= ?',
    me,
    since,
  ).map((row) => ({ ...row, gone: !!row.gone }))
  return since ? rows : [{ uid: FILE_HELPER, alias: '', gone: false, v: 0 }, ...rows]
}

export function requestRows(db: Database, me: string, since = 0): RequestRow[] {
  const fields = 'reason, extra, status, readStatus, timestamp, v'
  return all<RequestRow>(
    db,
    `SELECT 0 AS direction, toId AS target, ${fields} FROM request WHERE fromId = ? AND v >= ?
     UNION ALL SELECT 1, fromId, ${fields} FROM request WHERE toId = ? AND v >= ?`,
    me,
    since,
    me,
    since,
  )
}

export function blockRows(db: Database, me: string, since = 0): BlockRow[] {
  return all<Stored<BlockRow, 'blocked'>>(
    db,
    'SELECT blockedId AS uid, blocked, v FROM block WHERE userId = ? AND v >= ?',
    me,
    since,
  ).map((row) => ({ ...row, blocked: !!row.blocked }))
}

export function settingRows(db: Database, me: string, since = 0): SettingRow[] {
  return all<SettingRow>(
    db,
    'SELECT scope, key, value, v FROM setting WHERE userId = ? AND v >= ?',
    me,
    since,
  )
}

/** What a group tells its members in its extra text stays with them. */
export function groupRows(db: Database, viewer: string, ids: Iterable<string>): GroupRow[] {
  return all<GroupRow>(
    db,
    `SELECT target, name, portrait, owner, type, memberCount, remark, updateDt, deleted, memberDt, mute, joinType,
       privateChat, superGroup, searchable, historyMessage, maxMemberCount, v,
       iif(target IN (SELECT groupId FROM member WHERE memberId = ?), extra, '') AS extra
     FROM grp WHERE target IN (SELECT value FROM json_each(?))`,
    viewer,
    list(ids),
  )
}

const memberFields = 'groupId, memberId, alias, extra, type, updateDt, createDt, v'

export function memberRows(db: Database, groupId: string, since = 0): MemberRow[] {
  return all<MemberRow>(
    db,
    `SELECT ${memberFields} FROM member WHERE groupId = ? AND v >= ? ORDER BY place`,
    groupId,
    since,
  )
}

export function channelRows(db: Database, me: string, ids: Iterable<string>): ChannelRow[] {
  return all<Stored<ChannelRow, 'listened' | 'menus'>>(
    db,
    `SELECT channel.channelId, name, portrait, "desc", owner, status, extra, updateDt, menus,
       coalesce(listened, 0) AS listened, max(channel.v, coalesce(listener.v, 0)) AS v
     FROM channel LEFT JOIN listener ON listener.channelId = channel.channelId AND userId = ?
     WHERE channel.channelId IN (SELECT value FROM json_each(?))`,
    me,
    list(ids),
  ).map((row) => ({ ...row, listened: !!row.listened, menus: JSON.parse(String(row.menus)) }))
}

/** A row as the database holds it, which knows only numbers and texts. */
type Stored<T, K extends keyof T> = Omit<T, K> & Record<K, number | string>

function list(ids: Iterable<string>) {
  return JSON.stringify([...ids])
}

/** Who knows a user and hears of a change of name or portrait. */
export function whoKnows(db: Database, userId: string) {
  return allIds(
    db,
    `SELECT userId AS id FROM friend WHERE friendId = ?1
     UNION SELECT toId FROM request WHERE fromId = ?1
     UNION SELECT fromId FROM request WHERE toId = ?1
     UNION SELECT userId FROM block WHERE blockedId = ?1
     UNION SELECT userId FROM conversation WHERE target = ?1 AND type = 0
     UNION SELECT other.memberId FROM member AS own JOIN member AS other USING (groupId) WHERE own.memberId = ?1`,
    userId,
  ).filter((id) => id !== userId)
}
