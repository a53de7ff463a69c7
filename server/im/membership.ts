import type { Database } from 'libsql'
import type { MessageContentType } from '../../src/cvk/messages/contentTypes'
import {
  type ConversationKey,
  ConversationType,
  type GroupRow,
  MemberType,
} from '../../src/native/im/protocol'
import { getUser, isHelper } from '../accounts/users'
import { all, first, run } from '../base/sql'
import { approach } from './approaches'
import { Refused, type Act } from './act'
import { codes } from './codes'
import { groupNotice, type Told } from './notices'
import { forgetFavouriteGroup } from './operations/settings'
import { groupRows, memberRows, userRows } from './peopleRows'
import { post } from './posting'
import { isBlocked, memberIds } from './rights'

export const groupConversation = (groupId: string): ConversationKey => ({
  type: ConversationType.Group,
  target: groupId,
  line: 0,
})

export function requireGroup(db: Database, groupId: string) {
  const group = first<GroupRow>(db, 'SELECT * FROM grp WHERE target = ? AND deleted = 0', groupId)
  if (!group) throw new Refused(codes.unknown)
  return group
}

export function requireOwner({ db, me }: Act, groupId: string) {
  if (requireGroup(db, groupId).owner !== me) throw new Refused(codes.notAllowed)
}

/** Nobody can be put into a group by somebody on the own blacklist, or after they have closed their account. */
export function thoseWhoLet({ db, me }: Act, userIds: string[]) {
  return userIds.filter((userId) => !isBlocked(db, userId, me) && !getUser(db, userId)?.deleted)
}

/** Makes people members, and tells them and the others. Whose membership had run out finds name and notes again. */
export function enter(act: Act, groupId: string, userIds: string[], extra: string) {
  const { db, now } = act
  requirePeople(db, userIds)
  const before = memberIds(db, groupId)
  const { owner } = requireGroup(db, groupId)
  const v = act.v()
  const insert = `INSERT INTO member (groupId, memberId, extra, type, updateDt, createDt, v)
    VALUES (?, ?, ?, ?, ?, ?, ?)`
  const comeBack = 'DELETE FROM leaver WHERE groupId = ? AND memberId = ? RETURNING extra'
  for (const userId of userIds) {
    const type = userId === owner ? MemberType.Owner : MemberType.Normal
    const before = first<{ extra: string }>(db, comeBack, groupId, userId)
    run(db, insert, groupId, userId, extra || (before?.extra ?? ''), type, now, now, v)
    run(db, 'DELETE FROM joinRequest WHERE groupId = ? AND userId = ?', groupId, userId)
  }
  count(act, groupId, v)
  const groups = groupRows(db, owner, [groupId])
  act.tell(before, { groups, users: userRows(db, '', userIds) })
  tellRows(act, before, groupId, v)
  act.tell(userIds, { groups, users: userRows(db, '', memberIds(db, groupId)) })
  tellRows(act, userIds, groupId)
}

/** Ends memberships, and tells those who leave and those who stay. Who was `removed` doesn't come back by themselves. */
export function leave(act: Act, groupId: string, userIds: string[], removed = false) {
  const { db } = act
  const v = act.v()
  const gone = memberRows(db, '', groupId)
    .filter((row) => userIds.includes(row.memberId))
    .map((row) => ({ ...row, type: MemberType.Removed, v }))
  for (const userId of userIds) {
    run(db, 'DELETE FROM member WHERE groupId = ? AND memberId = ?', groupId, userId)
    const sql = 'INSERT OR REPLACE INTO leaver (groupId, memberId, v, removed) VALUES (?, ?, ?, ?)'
    run(db, sql, groupId, userId, v, Number(removed))
    forgetFavouriteGroup(act, userId, groupId)
  }
  count(act, groupId, v)
  act.tell(userIds, { groups: groupRows(db, '', [groupId]), members: gone })
  act.reviewCalls(userIds)
  const staying = memberIds(db, groupId)
  act.tell(staying, { groups: groupRows(db, staying[0] ?? '', [groupId]), members: gone })
}

/** Hands the members what has changed in their group. */
export function tellMembers(act: Act, groupId: string, since: number) {
  const { db } = act
  const members = memberIds(db, groupId)
  approach(act, members)
  const groups = groupRows(db, members[0]!, [groupId]).filter((row) => row.v >= since)
  act.tell(members, { groups })
  tellRows(act, members, groupId, since)
}

/** Hands people the rows of members that have changed. What members keep beside themselves only they get whole. */
function tellRows(act: Act, userIds: string[], groupId: string, since = 0) {
  const { db } = act
  const rows = memberRows(db, '', groupId, since)
  const sql = `SELECT memberId, extra FROM member WHERE groupId = ? AND v >= ? AND extra <> ''`
  const kept = all<{ memberId: string; extra: string }>(db, sql, groupId, since)
  const whole = new Map(kept.map(({ memberId, extra }) => [memberId, extra]))
  act.tell(userIds, { members: rows.filter(({ memberId }) => !whole.has(memberId)) })
  for (const row of rows) {
    const extra = whole.get(row.memberId)
    if (extra === undefined) continue
    const [own, others] = [true, false].map((is) => userIds.filter((id) => (id === row.memberId) === is))
    act.tell(own!, { members: [{ ...row, extra }] })
    act.tell(others!, { members: [row] })
  }
}

/** Has the members' phones take the group's record anew. */
export function groupChanged(act: Act, groupId: string) {
  const v = act.v()
  run(act.db, 'UPDATE grp SET v = ? WHERE target = ?', v, groupId)
  tellMembers(act, groupId, v)
}

/** Puts a notice into the group's conversation, as from the acting user, for all or for the users named. */
export function announce(
  act: Act,
  groupId: string,
  type: MessageContentType,
  told: Told,
  to = memberIds(act.db, groupId),
) {
  approach(act, to)
  const payload = groupNotice(type, groupId, told)
  post(act, { from: act.me, conversation: groupConversation(groupId), payload, to })
}

function count({ db, now }: Act, groupId: string, v: number) {
  run(
    db,
    `UPDATE grp SET memberCount = (SELECT count(*) FROM member WHERE groupId = target), memberDt = ?, v = ?
     WHERE target = ?`,
    now,
    v,
    groupId,
  )
}

/** Helpers and those who are gone are nobody's guests. */
export function requirePeople(db: Database, userIds: string[]) {
  const known = all(
    db,
    'SELECT 1 FROM user WHERE deleted = 0 AND id IN (SELECT value FROM json_each(?))',
    JSON.stringify(userIds.filter((id) => !isHelper(id))),
  )
  if (known.length < userIds.length) throw new Refused(codes.unknown)
}
