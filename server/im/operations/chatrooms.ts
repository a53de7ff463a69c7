import type { Database } from 'libsql'
import { publicRooms } from '../../../src/im/publicRooms'
import { ConversationType, NEWEST_IN_ROOM } from '../../../src/native/im/protocol'
import { all, first, run } from '../../base/sql'
import { id, operation } from '../arguments'
import { type Act, type Door, Refused } from '../act'
import { codes } from '../codes'
import { post } from '../posting'
import { visitorIds } from '../rights'
import { changeConversation, find, recount } from './conversations'

/**
 * A chatroom comes into being with its first visitor; a meeting has one under its own id, with a door. A public room
 * is its own first visitor: so it holds all that was said to everybody, for those who come later. Somebody is there as
 * long as one of their phones is.
 */
export const chatrooms = {
  joinChatroom: operation([id], (act, chatroomId) => {
    const { db, me, now, platform } = act
    const door = act.doors.get(chatroomId)
    if (door?.admits(me) === false) throw new Refused(codes.notAllowed)
    const wasThere = visitorIds(db, chatroomId).includes(me)
    if (!enter(db, chatroomId, me, now, platform)) return
    if (!wasThere) bringTalk(act, chatroomId)
    const conversation = { type: ConversationType.ChatRoom, target: chatroomId, line: 0 }
    for (const { from, payload } of door?.waiting?.(me) ?? [])
      post(act, { from, conversation, payload, to: [me] })
  }),

  /** The server itself sends somebody out with all their phones. */
  quitChatroom: operation([id], ({ db, me, platform = null }, chatroomId) => {
    const sql = 'DELETE FROM visitor WHERE chatroomId = ? AND userId = ? AND platform = ifnull(?, platform)'
    run(db, sql, chatroomId, me, platform)
  }),

  getChatroomInfo: operation([id], (act, chatroomId) => {
    const door = act.doors.get(chatroomId)
    // Whoever may not enter doesn't learn that there is one.
    if (door?.admits(act.me) === false) throw new Refused(codes.unknown)
    const info = first(
      act.db,
      `SELECT chatroomId AS chatRoomId, '' AS title, '' AS "desc", '' AS portrait, '' AS extra, 0 AS state,
         count(DISTINCT nullif(userId, chatroomId)) AS memberCount, min(joinDt) AS createDt, max(joinDt) AS updateDt
       FROM visitor WHERE chatroomId = ? GROUP BY chatroomId`,
      chatroomId,
    )
    if (!info) throw new Refused(codes.unknown)
    return { ...info, title: door?.title ?? '' }
  }),
}

export function openPublicRooms(db: Database, doors: Map<string, Door>) {
  for (const { id: room, title } of publicRooms) {
    doors.set(room, { title, admits: () => true })
    enter(db, room, room, Date.now())
  }
}

/** False for a phone that is there already. */
function enter(db: Database, chatroomId: string, userId: string, now: number, platform = 0) {
  return !!first(
    db,
    'INSERT OR IGNORE INTO visitor (chatroomId, userId, platform, joinDt) VALUES (?, ?, ?, ?) RETURNING 1',
    chatroomId,
    userId,
    platform,
    now,
  )
}

/** Gives a newcomer what was said last. What they hold from before goes: there may be a hole behind it. */
function bringTalk(act: Act, chatroomId: string) {
  const { db, me } = act
  const room = { type: ConversationType.ChatRoom, target: chatroomId, line: 0 }
  const talk = find(db, chatroomId, room)
  if (!talk) return
  const sql = `SELECT uid FROM copy WHERE conversation = ? AND gone = 0 ORDER BY uid DESC LIMIT ${NEWEST_IN_ROOM}`
  const uids = all<{ uid: number }>(db, sql, talk.id).map(({ uid }) => uid)
  const mine = changeConversation(act, me, room, 'readUid = max(readUid, ?)', uids[0] ?? 0)
  run(db, 'DELETE FROM copy WHERE conversation = ? AND gone = 0 AND uid < ?', mine, uids.at(-1) ?? 0)
  run(
    db,
    `INSERT OR IGNORE INTO copy (conversation, uid) SELECT c.id, value FROM conversation c, json_each(?)
     WHERE c.id = ? AND value > clearedUid`,
    JSON.stringify(uids),
    mine,
  )
  recount(act, mine)
}

/** A phone is in no chatroom any more. */
export function quitChatrooms(db: Database, { userId, platform }: { userId: string; platform: number }) {
  run(db, 'DELETE FROM visitor WHERE userId = ? AND platform = ?', userId, platform)
}

/** Sends everybody out. */
export function emptyChatroom(db: Database, chatroomId: string) {
  run(db, 'DELETE FROM visitor WHERE chatroomId = ?', chatroomId)
}
