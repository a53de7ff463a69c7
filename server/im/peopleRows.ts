import type { Database } from 'libsql'
import type {
  BlockRow,
  ChannelRow,
  FriendRow,
  GroupRow,
  MemberRow,
  RequestRow,
  SettingRow,
  UserRow,
} from '../../src/native/im/protocol'
import { FILE_HELPER } from '../accounts/users'
import { all, allIds } from '../base/sql'
import { Entry, JoinType } from './entries'

const flag = (value: string) => `json(iif(${value}, 'true', 'false'))`

/**
 * How the database writes each kind of row as JSON, for the user `?1` who sees it: first starts ask for tens of
 * thousands of them.
 */
const forms = {
  /** Only one's own row tells how to reach somebody outside the app. */
  users: `'uid', id, 'name', veyraId, 'displayName', displayName, 'gender', gender, 'portrait', portrait,
    'mobile', iif(id = ?1, coalesce(phone, ''), ''), 'email', iif(id = ?1, email, ''),
    'address', iif(id = ?1, address, ''), 'social', social, 'extra', extra, 'type', type, 'deleted', deleted,
    'updateDt', updateDt`,
  friends: `'uid', friendId, 'alias', alias, 'gone', ${flag('gone')}`,
  /** 0: sent by oneself */
  requests: `'direction', fromId <> ?1, 'target', iif(fromId = ?1, toId, fromId), 'reason', reason, 'extra', extra,
    'status', status, 'readStatus', readStatus, 'timestamp', timestamp`,
  blocks: `'uid', blockedId, 'blocked', ${flag('blocked')}`,
  settings: `'scope', scope, 'key', key, 'value', value`,
  /** What a group tells its members in its extra text stays with them. */
  groups: `'target', target, 'name', name, 'portrait', portrait, 'owner', owner, 'type', type,
    'memberCount', memberCount, 'remark', remark, 'updateDt', updateDt, 'deleted', deleted, 'memberDt', memberDt,
    'mute', mute, 'joinType', iif(entry = ${Entry.ForFee}, ${JoinType.ByManagers}, joinType),
    'privateChat', privateChat, 'superGroup', superGroup,
    'searchable', searchable, 'historyMessage', historyMessage, 'maxMemberCount', maxMemberCount,
    'extra', iif(target IN (SELECT groupId FROM member WHERE memberId = ?1), extra, '')`,
  /** Of what members keep beside themselves the others get the title alone. */
  members: `'groupId', groupId, 'memberId', memberId, 'alias', alias, 'extra', iif(extra = '' OR memberId = ?1, extra,
    iif(json_valid(extra) AND extra ->> '$.title' <> '', json_object('title', extra ->> '$.title') || '', '')), 'type', type,
    'updateDt', updateDt, 'createDt', createDt`,
  channels: `'channelId', channelId, 'name', name, 'portrait', portrait, 'desc', "desc", 'owner', owner,
    'status', status, 'extra', extra, 'updateDt', updateDt, 'menus', json(menus), 'listened', ${flag('listened')}`,
}

export type PeopleKind = keyof typeof forms

/** Reads rows as JSON texts, each by itself: nobody knows how long all are together. `from`: a table, and which rows. */
export const rowTexts = (kind: PeopleKind, from: string) =>
  `SELECT json_object(${forms[kind]}, 'v', v) AS row FROM ${from}`

function rows<T>(
  db: Database,
  kind: PeopleKind,
  from: string,
  viewer: string,
  ...values: (string | number)[]
): T[] {
  const found = all<{ row: string }>(db, rowTexts(kind, from), viewer, ...values)
  return found.map(({ row }) => JSON.parse(row))
}

// Each of the following gives the rows as the viewer may see them. With `since` only those changed since then.

/** Without a viewer no row tells how to reach somebody outside the app. */
export function userRows(db: Database, viewer: string, ids: Iterable<string>) {
  return rows<UserRow>(db, 'users', 'user WHERE id IN (SELECT value FROM json_each(?2))', viewer, list(ids))
}

export function friendRows(db: Database, me: string, since: number) {
  return rows<FriendRow>(db, 'friends', 'friend WHERE userId = ?1 AND v >= ?2', me, since)
}

export function requestRows(db: Database, me: string, since: number) {
  return rows<RequestRow>(db, 'requests', 'request WHERE (fromId = ?1 OR toId = ?1) AND v >= ?2', me, since)
}

export function blockRows(db: Database, me: string, since: number) {
  return rows<BlockRow>(db, 'blocks', 'block WHERE userId = ?1 AND v >= ?2', me, since)
}

export function settingRows(db: Database, me: string, since: number) {
  return rows<SettingRow>(db, 'settings', 'setting WHERE userId = ?1 AND v >= ?2', me, since)
}

export function groupRows(db: Database, viewer: string, ids: Iterable<string>) {
  return rows<GroupRow>(
    db,
    'groups',
    'grp WHERE target IN (SELECT value FROM json_each(?2))',
    viewer,
    list(ids),
  )
}

export function memberRows(db: Database, viewer: string, groupId: string, since = 0) {
  const from = 'member WHERE groupId = ?2 AND v >= ?3 ORDER BY place'
  return rows<MemberRow>(db, 'members', from, viewer, groupId, since)
}

/** Channels, and whether the user `?1` listens to them. */
export const channelsHeard = `(SELECT channel.channelId, name, portrait, "desc", owner, status, extra, updateDt, menus,
    coalesce(listened, 0) AS listened, max(channel.v, coalesce(listener.v, 0)) AS v
  FROM channel LEFT JOIN listener ON listener.channelId = channel.channelId AND userId = ?1)`

export function channelRows(db: Database, me: string, ids: Iterable<string>) {
  const from = `${channelsHeard} WHERE channelId IN (SELECT value FROM json_each(?2))`
  return rows<ChannelRow>(db, 'channels', from, me, list(ids))
}

function list(ids: Iterable<string>) {
  return JSON.stringify([...ids])
}

/** The file helper is everybody's friend. */
export const helperRow: FriendRow = { uid: FILE_HELPER, alias: '', gone: false, v: 0 }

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
