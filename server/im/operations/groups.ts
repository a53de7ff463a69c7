import { randomBytes } from 'node:crypto'
import type { Database } from 'libsql'
import { MessageContentType } from '../../../src/cvk/messages/contentTypes'
import { MemberType } from '../../../src/native/im/protocol'
import { getUser } from '../../accounts/users'
import { type Check, ids, text, whole } from '../../base/checks'
import { first, run } from '../../base/sql'
import { approach } from '../approaches'
import { id, operation } from '../arguments'
import { Refused } from '../act'
import { codes } from '../codes'
import { groupTexts, memberExtra } from '../groupTexts'
import {
  announce,
  enter,
  groupConversation,
  leave,
  requireGroup,
  requireOwner,
  tellMembers,
  thoseWhoLet,
} from '../membership'
import { groupRows } from '../peopleRows'
import { memberIds, memberType } from '../rights'
import { changeConversation } from './conversations'

/** People whose names a group has that was given none. */
const NAMED = 5

const nameOrNone: Check<string> = (value) => text(value) && groupTexts.name(value)

/** What groups say of themselves can be long. */
const AT_ONCE = 500

export const groups = {
  /** Tells the asking user what these groups are. */
  getGroupInfos: operation([ids], (act, groupIds) => {
    for (let from = 0; from < groupIds.length; from += AT_ONCE) {
      act.tell([act.me], { groups: groupRows(act.db, act.me, groupIds.slice(from, from + AT_ONCE)) })
    }
  }),

  createGroup: operation(
    [id, whole, nameOrNone, groupTexts.portrait, groupTexts.extra, ids, memberExtra],
    (act, wantedId, type, wantedName, portrait, extra, members, memberExtra) => {
      const { db, me, now } = act
      const groupId = wantedId || randomBytes(8).toString('hex')
      if (first(db, 'SELECT 1 FROM grp WHERE target = ?', groupId)) throw new Refused(codes.refused)
      const others = members.filter((member) => member !== me)
      approach(act, others)
      const people = [me, ...thoseWhoLet(act, others)]
      const name = wantedName || namesOf(db, people.slice(0, NAMED))
      const insert = `INSERT INTO grp (target, name, portrait, owner, type, extra, updateDt, memberDt, v)
        VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`
      run(db, insert, groupId, name, portrait, me, type, extra, now, now, act.v())
      if (others.length >= requireGroup(db, groupId).maxMemberCount) throw new Refused(codes.refused)
      enter(act, groupId, people, memberExtra)
      announce(act, groupId, MessageContentType.CreateGroup_Notification, { n: name, o: me })
      return groupId
    },
  ),

  dismissGroup: operation([text], (act, groupId) => {
    const { db, me, now } = act
    requireOwner(act, groupId)
    announce(act, groupId, MessageContentType.DismissGroup_Notification, { o: me })
    run(db, 'UPDATE grp SET deleted = 1, updateDt = ? WHERE target = ?', now, groupId)
    leave(act, groupId, memberIds(db, groupId))
    run(db, 'DELETE FROM joinRequest WHERE groupId = ?', groupId)
    changeConversation(act, me, groupConversation(groupId), 'gone = 1')
  }),

  transferGroup: operation([text, text], (act, groupId, owner) => {
    const { db, me, now } = act
    requireOwner(act, groupId)
    if (owner === me || memberType(db, groupId, owner) === undefined) throw new Refused(codes.unknown)
    const v = act.v()
    const setType = `UPDATE member SET type = ?, identity = NULL, updateDt = ?, v = ?
      WHERE groupId = ? AND memberId = ?`
    run(db, setType, MemberType.Normal, now, v, groupId, me)
    run(db, setType, MemberType.Owner, now, v, groupId, owner)
    run(db, 'UPDATE grp SET owner = ?, updateDt = ?, v = ? WHERE target = ?', owner, now, v, groupId)
    tellMembers(act, groupId, v)
    announce(act, groupId, MessageContentType.TransferGroupOwner_Notification, { o: me, m: owner })
  }),
}

/** All members read them, so nobody stands there by a name that only the one who made the group knows. */
const namesOf = (db: Database, people: string[]) =>
  people.map((userId) => getUser(db, userId)?.displayName || userId).join('、')
