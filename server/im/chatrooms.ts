import type { Database } from 'libsql'
import { text } from '../base/checks'
import { operation } from './arguments'
import { Refused } from './call'
import { codes } from './codes'
import { first, run } from '../base/sql'

/** A chatroom comes into being with its first visitor; a meeting has one under its own id, with a door. */
export const chatrooms = {
  joinChatroom: operation([text], (call, chatroomId) => {
    if (call.doors.get(chatroomId)?.admits(call.me) === false) throw new Refused(codes.notAllowed)
    const sql = 'INSERT OR IGNORE INTO visitor (chatroomId, userId, joinDt) VALUES (?, ?, ?)'
    run(call.db, sql, chatroomId, call.me, call.now)
  }),

  quitChatroom: operation([text], (call, chatroomId) => {
    run(call.db, 'DELETE FROM visitor WHERE chatroomId = ? AND userId = ?', chatroomId, call.me)
  }),

  getChatroomInfo: operation([text], (call, chatroomId) => {
    const info = first(
      call.db,
      `SELECT chatroomId AS chatRoomId, '' AS title, '' AS "desc", '' AS portrait, '' AS extra, 0 AS state,
         count(*) AS memberCount, min(joinDt) AS createDt, max(joinDt) AS updateDt
       FROM visitor WHERE chatroomId = ? GROUP BY chatroomId`,
      chatroomId,
    )
    if (!info) throw new Refused(codes.unknown)
    return { ...info, title: call.doors.get(chatroomId)?.title ?? '' }
  }),
}

export function quitChatrooms(db: Database, userId: string) {
  run(db, 'DELETE FROM visitor WHERE userId = ?', userId)
}

/** Sends everybody out. */
export function emptyChatroom(db: Database, chatroomId: string) {
  run(db, 'DELETE FROM visitor WHERE chatroomId = ?', chatroomId)
}
