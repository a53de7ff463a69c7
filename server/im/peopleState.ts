import type { Database } from 'libsql'
import { MemberType } from '../../src/native/im/protocol'
import { FILE_HELPER } from '../accounts/users'
import { all, allIds } from '../base/sql'
import { channelsHeard, helperRow, type PeopleKind, rowTexts } from './peopleRows'
import { readInParts } from './readInParts'

type Sources = Record<PeopleKind, string>

const ownGroups = 'SELECT groupId FROM member WHERE memberId = ?1'
const named = 'SELECT value FROM json_each(?3)'

/** Those with whom the user `?1` has to do, if that is newer than `?2`. */
const met = `SELECT target FROM conversation WHERE userId = ?1 AND type = 0 AND v > ?2
  UNION SELECT friendId FROM friend WHERE userId = ?1 AND v > ?2
  UNION SELECT blockedId FROM block WHERE userId = ?1 AND v > ?2
  UNION SELECT iif(fromId = ?1, toId, fromId) FROM request WHERE (fromId = ?1 OR toId = ?1) AND v > ?2`

const own: Pick<Sources, 'friends' | 'requests' | 'blocks' | 'settings'> = {
  friends: 'friend WHERE userId = ?1 AND v > ?2',
  requests: 'request WHERE (fromId = ?1 OR toId = ?1) AND v > ?2',
  blocks: 'block WHERE userId = ?1 AND v > ?2',
  settings: 'setting WHERE userId = ?1 AND v > ?2',
}

/** All that a user may know beside conversations and messages. */
const everything: Sources = {
  ...own,
  users: `user WHERE id IN (SELECT ?1 UNION ${met} UNION ${named}
    UNION SELECT memberId FROM member WHERE groupId IN (${ownGroups}))`,
  groups: `grp WHERE target IN (${ownGroups} UNION SELECT target FROM conversation WHERE userId = ?1 AND type = 1)`,
  members: `member WHERE groupId IN (${ownGroups})`,
  channels: `${channelsHeard} WHERE listened
    OR channelId IN (SELECT target FROM conversation WHERE userId = ?1 AND type = 3)`,
}

/** All members of the groups that the user has come into, and who is new or different in the others. */
const changedMembers = `SELECT place, memberId FROM member WHERE groupId IN (${ownGroups} AND v > ?2)
  UNION SELECT place, memberId FROM member WHERE v > ?2 AND groupId IN (${ownGroups})`

const leavers = `(SELECT groupId, memberId, '' AS alias, '' AS extra, ${MemberType.Removed} AS type, 0 AS updateDt,
    0 AS createDt, v FROM leaver
  WHERE v > ?2 AND (memberId = ?1 OR groupId IN (${ownGroups})))`

/**
 * What of it has changed. Each part begins with what has changed at all, which is little, and not with what the user
 * knows, which may be much.
 */
const changes: Sources = {
  ...own,
  users: `user WHERE id IN (${met} UNION ${named} UNION SELECT memberId FROM (${changedMembers})
    UNION SELECT id FROM user AS changed WHERE v > ?2 AND (id = ?1
      OR EXISTS (SELECT 1 FROM conversation WHERE userId = ?1 AND type = 0 AND target = changed.id)
      OR EXISTS (SELECT 1 FROM friend WHERE userId = ?1 AND friendId = changed.id)
      OR EXISTS (SELECT 1 FROM block WHERE userId = ?1 AND blockedId = changed.id)
      OR EXISTS (SELECT 1 FROM request WHERE fromId = ?1 AND toId = changed.id OR fromId = changed.id AND toId = ?1)
      OR EXISTS (SELECT 1 FROM member WHERE memberId = changed.id AND groupId IN (${ownGroups}))))`,
  groups: `grp WHERE v > ?2 AND (target IN (${ownGroups})
    OR EXISTS (SELECT 1 FROM conversation WHERE userId = ?1 AND type = 1 AND target = grp.target))`,
  members: `member WHERE place IN (SELECT place FROM (${changedMembers}))`,
  channels: `${channelsHeard} WHERE v > ?2 AND (channelId IN (SELECT channelId FROM listener WHERE userId = ?1)
    OR EXISTS (SELECT 1 FROM conversation WHERE userId = ?1 AND type = 3 AND target = channelId))`,
}

/** Where the rows of each kind are, and by what they are told apart. */
const places: Record<PeopleKind, [table: string, key: string]> = {
  friends: ['friend', 'rowid'],
  requests: ['request', 'rowid'],
  blocks: ['block', 'rowid'],
  settings: ['setting', 'rowid'],
  users: ['user', 'rowid'],
  groups: ['grp', 'rowid'],
  members: ['member', 'place'],
  channels: [channelsHeard, 'channelId'],
}

/**
 * The part of a state that tells of people, groups, channels and settings, as rows in JSON: what has changed since
 * `seen`, or everything. `others` wrote the messages that come along, or are named there.
 */
export function* peopleState(
  db: Database,
  me: string,
  seen: number | undefined,
  others: Iterable<string>,
): Generator<[PeopleKind, { row: string }[]]> {
  const sources = seen === undefined ? everything : changes
  const strangers = JSON.stringify(seen === undefined ? [...others, FILE_HELPER] : [...others])
  // Rows that came with the scene have the number 0.
  const values = [seen ?? -1, strangers]
  if (seen === undefined) yield ['friends', [{ row: JSON.stringify(helperRow) }]]
  for (const kind of Object.keys(sources) as PeopleKind[]) {
    const from = sources[kind]
    const [table, key] = places[kind]
    const known = values.filter((_, i) => from.includes(`?${i + 2}`))
    const keys = allIds(db, `SELECT ${key} AS id FROM ${from}`, me, ...known)
    const sql = rowTexts(kind, `${table} WHERE ${key} IN (SELECT value FROM json_each(?2)) ORDER BY ${key}`)
    for (const rows of readInParts<{ row: string }>(db, sql, me, keys)) yield [kind, rows]
  }
  if (seen !== undefined) yield ['members', all(db, rowTexts('members', leavers), me, seen)]
}
