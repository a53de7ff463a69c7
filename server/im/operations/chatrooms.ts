import type { Database } from 'libsql'
import { publicRooms } from '../../../src/im/publicRooms'
import { ConversationType, NEWEST_IN_ROOM } from '../../../src/native/im/protocol'
import { all, first, run } from '../../base/sql'
import { id, operation } from '../arguments'
import { type Call, type Door, Refused } from '../call'
import { codes } from '../codes'
import { changeConversation, find, recount } from './conversations'

/**
 * A chatroom comes into being with its first visitor; a meeting has one under its own id, with a door. A public room
 * is its own first visitor: so it holds all that was said to everybody, for those who come later.
 */
export const chatrooms = {
  joinChatroom: operation([id], (call, chatroomId) => {
    if (call.doors.get(chatroomId)?.admits(call.me) === false) throw new Refused(codes.notAllowed)
    if (enter(call.db, chatroomId, call.me, call.now)) bringTalk(call, chatroomId)
  }),

  quitChatroom: operation([id], (call, chatroomId) => {
    run(call.db, 'DELETE FROM visitor WHERE chatroomId = ? AND userId = ?', chatroomId, call.me)
  }),

  getChatroomInfo: operation([id], (call, chatroomId) => {
    const door = call.doors.get(chatroomId)
    // Whoever may not enter doesn't learn that there is one.
    if (door?.admits(call.me) === false) throw new Refused(codes.unknown)
    const info = first(
      call.db,
      `SELECT chatroomId AS chatRoomId, '' AS title, '' AS "desc", '' AS portrait, '' AS extra, 0 AS state,
         count(nullif(userId, chatroomId)) AS memberCount, min(joinDt) AS createDt, max(joinDt) AS updateDt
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

/** False for somebody who is there already. */
function enter(db: Database, chatroomId: string, userId: string, now: number) {
  const sql = 'INSERT OR IGNORE INTO visitor (chatroomId, userId, joinDt) VALUES (?, ?, ?) RETURNING 1'
  return !!first(db, sql, chatroomId, userId, now)
}

/** Gives a newcomer what was said last. What they hold from before goes: there may be a hole behind it. */
function bringTalk(call: Call, chatroomId: string) {
  const { db, me } = call
  const room = { type: ConversationType.ChatRoom, target: chatroomId, line: 0 }
  const talk = find(db, chatroomId, room)
  if (!talk) return
  const sql = `SELECT uid FROM copy WHERE conversation = ? AND gone = 0 ORDER BY uid DESC LIMIT ${NEWEST_IN_ROOM}`
  const uids = all<{ uid: number }>(db, sql, talk.id).map(({ uid }) => uid)
  const mine = changeConversation(call, me, room, 'readUid = max(readUid, ?)', uids[0] ?? 0)
  run(db, 'DELETE FROM copy WHERE conversation = ? AND gone = 0 AND uid < ?', mine, uids.at(-1) ?? 0)
  run(
    db,
    `INSERT OR IGNORE INTO copy (conversation, uid) SELECT c.id, value FROM conversation c, json_each(?)
     WHERE c.id = ? AND value > clearedUid`,
    JSON.stringify(uids),
    mine,
  )
  recount(call, mine)
}

export function quitChatrooms(db: Database, userId: string) {
  run(db, 'DELETE FROM visitor WHERE userId = ?', userId)
}

/** Sends everybody out. */
export function emptyChatroom(db: Database, chatroomId: string) {
  run(db, 'DELETE FROM visitor WHERE chatroomId = ?', chatroomId)
}
