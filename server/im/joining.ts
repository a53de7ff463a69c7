import type { Database } from 'libsql'
import { MessageContentType } from '../../src/cvk/messages/contentTypes'
import type { GroupRow } from '../../src/native/im/protocol'
import { first, run } from '../base/sql'
import { type Act, Refused } from './act'
import { codes } from './codes'
import { Entry } from './entries'
import { announce, enter, groupConversation, thoseWhoLet } from './membership'
import { changeConversation } from './operations/conversations'
import { wasRemoved } from './rights'

export function entryOf(db: Database, groupId: string) {
  return first<{ entry: number }>(db, 'SELECT entry FROM grp WHERE target = ?', groupId)!.entry
}

/** How somebody gets in by themselves: who was removed from an open group asks for it. */
export function entryFor(db: Database, groupId: string, userId: string) {
  const entry = entryOf(db, groupId)
  return entry === Entry.Free && wasRemoved(db, groupId, userId) ? Entry.ByApproval : entry
}

export function setEntry(db: Database, groupId: string, entry: number) {
  run(db, 'UPDATE grp SET entry = ? WHERE target = ?', entry, groupId)
}

/**
 * Who runs the group decides on it. Somebody has one request open at a time; it ends when they get in. A refused one is
 * kept until there is another.
 */
export function askToJoin({ db, now }: Act, groupId: string, userId: string, reason: string) {
  run(db, 'DELETE FROM joinRequest WHERE groupId = ? AND userId = ? AND refused', groupId, userId)
  run(
    db,
    `INSERT INTO joinRequest (groupId, userId, reason, time) VALUES (?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET reason = excluded.reason, time = excluded.time`,
    groupId,
    userId,
    reason,
    now,
  )
}

/** Makes people members, as far as they let the acting user do that and the group has room for them. */
export function admit(act: Act, group: GroupRow, userIds: string[], extra = '') {
  const { target, memberCount, maxMemberCount } = group
  const willing = thoseWhoLet(act, userIds)
  if (!willing.length || memberCount + willing.length > maxMemberCount) throw new Refused(codes.refused)
  enter(act, target, willing, extra)
  for (const userId of willing) {
    changeConversation(act, userId, groupConversation(target), 'gone = 0, timestamp = ?', act.now)
  }
  announce(act, target, MessageContentType.AddGroupMember_Notification, { o: act.me, ms: willing })
}
