import type { Database } from 'libsql'
import { recordIn } from '../../../src/base/recordIn'
import { MessageContentType } from '../../../src/cvk/messages/contentTypes'
import { MemberType } from '../../../src/native/im/protocol'
import { getUser } from '../../accounts/users'
import { flag, ids, text } from '../../base/checks'
import { first, run } from '../../base/sql'
import { approach } from '../approaches'
import { before, operation } from '../arguments'
import { type Act, Refused } from '../act'
import { codes } from '../codes'
import { Entry, JoinType } from '../entries'
import { memberExtra } from '../groupTexts'
import { admit, askToJoin, entryFor, entryOf } from '../joining'
import {
  announce,
  groupConversation,
  leave,
  requireGroup,
  requireOwner,
  requirePeople,
  tellMembers,
  thoseWhoLet,
} from '../membership'
import { mergedRecord } from '../mergedRecord'
import { isManager, memberIds, memberType } from '../rights'
import { changeConversation } from './conversations'

const MAX_MANAGERS = 10

export const members = {
  addMembers: operation([text, ids, memberExtra], (act, groupId, userIds, extra) => {
    const { db, me } = act
    const group = requireGroup(db, groupId)
    const present = memberIds(db, groupId)
    const added = userIds.filter((userId) => !present.includes(userId))
    if (!added.length) return
    approach(act, added)
    if (isManager(db, groupId, me)) return admit(act, group, added, extra)
    const isMember = present.includes(me)
    const entry = isMember ? entryOf(db, groupId) : entryFor(db, groupId, me)
    const allowed = isMember
      ? group.joinType !== JoinType.ByManagers && entry !== Entry.ForFee
      : group.joinType === JoinType.Open && entry === Entry.Free && added.every((userId) => userId === me)
    if (!allowed) throw new Refused(codes.notAllowed)
    if (entry === Entry.Free) return admit(act, group, added, titled(extra))
    const willing = thoseWhoLet(act, added)
    requirePeople(db, willing)
    for (const userId of willing) {
      askToJoin(act, groupId, userId, `${getUser(db, me)!.displayName}邀请加入`)
    }
  }),

  /** Managers remove members, the owner managers too. */
  kickoffMembers: operation([text, ids], (act, groupId, userIds) => {
    const { db, me } = act
    requireGroup(db, groupId)
    const removed = userIds.filter((userId) => memberType(db, groupId, userId) !== undefined)
    const isOwner = memberType(db, groupId, me) === MemberType.Owner
    const mayRemove = (userId: string) => (isManager(db, groupId, userId) ? isOwner && userId !== me : true)
    if (!isManager(db, groupId, me) || !removed.every(mayRemove)) throw new Refused(codes.notAllowed)
    if (!removed.length) return
    leave(act, groupId, removed, true)
    const told = { o: me, ms: removed }
    announce(act, groupId, MessageContentType.KickOffGroupMember_Notification, told, removed)
    announce(act, groupId, MessageContentType.KickOffGroupMember_Visible_Notification, told)
  }),

  /** The owner hands the group over or dismisses it instead. */
  quitGroup: operation([text], (act, groupId) => {
    const { db, me } = act
    requireGroup(db, groupId)
    const type = memberType(db, groupId, me)
    if (type === undefined || type === MemberType.Owner) throw new Refused(codes.notAllowed)
    leave(act, groupId, [me])
    announce(act, groupId, MessageContentType.QuitGroup_Notification, { o: me }, [me])
    announce(act, groupId, MessageContentType.QuitGroup_Visible_Notification, { o: me })
    changeConversation(act, me, groupConversation(groupId), 'gone = 1')
  }),

  setGroupManager: operation([text, flag, ids], (act, groupId, set, userIds) => {
    const { db, me, now } = act
    requireOwner(act, groupId)
    const changed = userIds.filter((userId) => userId !== me && isManager(db, groupId, userId) !== set)
    if (changed.some((userId) => memberType(db, groupId, userId) === undefined))
      throw new Refused(codes.unknown)
    if (!changed.length) return
    const v = act.v()
    const sql = `UPDATE member SET type = ?, identity = NULL, updateDt = ?, v = ?
      WHERE groupId = ? AND memberId = ?`
    for (const userId of changed)
      run(db, sql, set ? MemberType.Manager : MemberType.Normal, now, v, groupId, userId)
    if (managerCount(db, groupId) > MAX_MANAGERS) throw new Refused(codes.refused)
    tellMembers(act, groupId, v)
    const told = { o: me, n: set ? '1' : '0', ms: changed }
    announce(act, groupId, MessageContentType.SetGroupManager_Notification, told)
  }),

  /** `known` is the text from which the given one was made. */
  modifyGroupMemberExtra: (act: Act, groupId: string, userId: string, given: string, known?: string) =>
    writeBeside(act, groupId, userId, given, known),
}

/** Members write their own text but for its title, managers everybody's. */
const writeBeside = operation([text, text, memberExtra, before], (act, groupId, userId, given, known) => {
  const { db, me, now } = act
  requireGroup(db, groupId)
  const present = first<{ extra: string }>(
    db,
    'SELECT extra FROM member WHERE groupId = ? AND memberId = ?',
    groupId,
    userId,
  )
  if (!present) throw new Refused(codes.unknown)
  const manages = isManager(db, groupId, me)
  if (userId !== me && !manages) throw new Refused(codes.notAllowed)
  const extra = known === undefined ? given : memberExtra(mergedRecord(present.extra, known, given))
  const v = act.v()
  const sql = 'UPDATE member SET extra = ?, updateDt = ?, v = ? WHERE groupId = ? AND memberId = ?'
  run(db, sql, manages ? extra : titled(extra, present.extra), now, v, groupId, userId)
  tellMembers(act, groupId, v)
})

/** What somebody who can't give titles writes beside a member: the title stays as it was `before`. */
function titled(extra: string, before = '') {
  const { title } = recordIn(before)
  return extra || title ? JSON.stringify({ ...recordIn(extra), title }) : ''
}

function managerCount(db: Database, groupId: string) {
  const sql = `SELECT count(*) AS count FROM member WHERE groupId = ? AND type = ${MemberType.Manager}`
  return first<{ count: number }>(db, sql, groupId)!.count
}
