import type { Database } from 'libsql'
import type { MessageContentType } from '../../src/cvk/messages/contentTypes'
import {
  type ConversationKey,
  ConversationType,
  type GroupRow,
  MemberType,
} from '../../src/native/im/protocol'
import { isHelper } from '../accounts/users'
import { all, first, run } from '../base/sql'
import { approach } from './approaches'
import { Refused, type Call } from './call'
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

export function requireOwner({ db, me }: Call, groupId: string) {
  if (requireGroup(db, groupId).owner !== me) throw new Refused(codes.notAllowed)
}

/** Nobody can be put into a group by somebody on the own blacklist. */
export function thoseWhoLet({ db, me }: Call, userIds: string[]) {
  return userIds.filter((userId) => !isBlocked(db, userId, me))
}

/** Makes people members, and tells them and the others. */
export function enter(call: Call, groupId: string, userIds: string[], extra: string) {
  const { db, now } = call
  requirePeople(db, userIds)
  const before = memberIds(db, groupId)
  const { owner } = requireGroup(db, groupId)
  const v = call.v()
  const insert = `INSERT INTO member (groupId, memberId, extra, type, updateDt, createDt, v)
    VALUES (?, ?, ?, ?, ?, ?, ?)`
  for (const userId of userIds) {
    const type = userId === owner ? MemberType.Owner : MemberType.Normal
    run(db, insert, groupId, userId, extra, type, now, now, v)
    run(db, 'DELETE FROM leaver WHERE groupId = ? AND memberId = ?', groupId, userId)
    run(db, 'DELETE FROM joinRequest WHERE groupId = ? AND userId = ?', groupId, userId)
  }
  count(call, groupId, v)
  const groups = groupRows(db, owner, [groupId])
  call.tell(before, { groups, users: userRows(db, '', userIds) })
  tellRows(call, before, groupId, v)
  call.tell(userIds, { groups, users: userRows(db, '', memberIds(db, groupId)) })
  tellRows(call, userIds, groupId)
}

/** Ends memberships, and tells those who leave and those who stay. Who was `removed` doesn't come back by themselves. */
export function leave(call: Call, groupId: string, userIds: string[], removed = false) {
  const { db } = call
  const v = call.v()
  const gone = memberRows(db, '', groupId)
    .filter((row) => userIds.includes(row.memberId))
    .map((row) => ({ ...row, type: MemberType.Removed, v }))
  for (const userId of userIds) {
    run(db, 'DELETE FROM member WHERE groupId = ? AND memberId = ?', groupId, userId)
    run(db, 'INSERT OR REPLACE INTO leaver VALUES (?, ?, ?, ?)', groupId, userId, v, Number(removed))
    forgetFavouriteGroup(call, userId, groupId)
  }
  count(call, groupId, v)
  call.tell(userIds, { groups: groupRows(db, '', [groupId]), members: gone })
  call.reviewCalls(userIds)
  const staying = memberIds(db, groupId)
  call.tell(staying, { groups: groupRows(db, staying[0] ?? '', [groupId]), members: gone })
}

/** Hands the members what has changed in their group. */
export function tellMembers(call: Call, groupId: string, since: number) {
  const { db } = call
  const members = memberIds(db, groupId)
  approach(call, members)
  const groups = groupRows(db, members[0]!, [groupId]).filter((row) => row.v >= since)
  call.tell(members, { groups })
  tellRows(call, members, groupId, since)
}

/** Hands people the rows of members that have changed. What members keep beside themselves only they get whole. */
function tellRows(call: Call, userIds: string[], groupId: string, since = 0) {
  const { db } = call
  const rows = memberRows(db, '', groupId, since)
  const sql = `SELECT memberId, extra FROM member WHERE groupId = ? AND v >= ? AND extra <> ''`
  const kept = all<{ memberId: string; extra: string }>(db, sql, groupId, since)
  const whole = new Map(kept.map(({ memberId, extra }) => [memberId, extra]))
  call.tell(userIds, { members: rows.filter(({ memberId }) => !whole.has(memberId)) })
  for (const row of rows) {
    const extra = whole.get(row.memberId)
    if (extra === undefined) continue
    const [own, others] = [true, false].map((is) => userIds.filter((id) => (id === row.memberId) === is))
    call.tell(own!, { members: [{ ...row, extra }] })
    call.tell(others!, { members: [row] })
  }
}

/** Has the members' phones take the group's record anew. */
export function groupChanged(call: Call, groupId: string) {
  const v = call.v()
  run(call.db, 'UPDATE grp SET v = ? WHERE target = ?', v, groupId)
  tellMembers(call, groupId, v)
}

/** Puts a notice into the group's conversation, as from the acting user, for all or for the users named. */
export function announce(
  call: Call,
  groupId: string,
  type: MessageContentType,
  told: Told,
  to = memberIds(call.db, groupId),
) {
  approach(call, to)
  const payload = groupNotice(type, groupId, told)
  post(call, { from: call.me, conversation: groupConversation(groupId), payload, to })
}

function count({ db, now }: Call, groupId: string, v: number) {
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
