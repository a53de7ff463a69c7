import type { Database } from 'libsql'
import { FILE_HELPER, getUser } from '../accounts/users'
import { flag, operation, text } from './arguments'
import { Refused, type Call } from './call'
import { codes } from './codes'
import { friendAddedNotice, greetingNotice, greetingText } from './notices'
import { blockRows, friendRows, requestRows, userRows } from './peopleRows'
import { isBlocked, isFriend } from './rights'
import { first, run } from './sql'

const RequestStatus = { Waiting: 0, Accepted: 1, Declined: 3 } as const

export const friends = {
  sendFriendRequest: operation([text, text, text], (call, userId, reason, extra) => {
    const { db, me, now } = call
    requireOther(call, userId)
    if (isFriend(db, me, userId) || isBlocked(db, userId, me)) throw new Refused(codes.refused)
    if (isWaiting(db, me, userId)) throw new Refused(codes.alreadyAsked)
    const v = call.v()
    run(
      db,
      `INSERT OR REPLACE INTO request (fromId, toId, reason, extra, status, readStatus, timestamp, v)
       VALUES (?, ?, ?, ?, ${RequestStatus.Waiting}, 0, ?, ?)`,
      me,
      userId,
      reason,
      extra,
      now,
      v,
    )
    tellOfEachOther(call, me, userId, v)
  }),

  handleFriendRequest: operation([text, flag], (call, userId, accept) => {
    const { db, me } = call
    if (!isWaiting(db, userId, me)) throw new Refused(codes.unknown)
    const { reason } = first<{ reason: string }>(
      db,
      'SELECT reason FROM request WHERE fromId = ? AND toId = ?',
      userId,
      me,
    )!
    const v = call.v()
    answer(db, userId, me, accept, v)
    if (accept) {
      if (isWaiting(db, me, userId)) answer(db, me, userId, true, v)
      befriend(db, me, userId, v)
    }
    tellOfEachOther(call, me, userId, v)
    if (accept) greet(call, userId, reason)
  }),

  clearUnreadFriendRequestStatus: operation([], (call) => {
    const v = call.v()
    run(call.db, 'UPDATE request SET readStatus = 1, v = ? WHERE toId = ? AND readStatus = 0', v, call.me)
    call.tell([call.me], { requests: requestRows(call.db, call.me, v) })
  }),

  setFriendAlias: operation([text, text], (call, userId, alias) => {
    requireOther(call, userId)
    const v = call.v()
    run(
      call.db,
      `INSERT INTO friend (userId, friendId, alias, gone, v) VALUES (?, ?, ?, 1, ?)
       ON CONFLICT DO UPDATE SET alias = excluded.alias, v = excluded.v`,
      call.me,
      userId,
      alias,
      v,
    )
    call.tell([call.me], { friends: friendRows(call.db, call.me, v) })
  }),

  deleteFriend: operation([text], (call, userId) => {
    const { db, me } = call
    if (!isFriend(db, me, userId)) throw new Refused(codes.unknown)
    const v = call.v()
    run(
      db,
      'UPDATE friend SET gone = 1, v = ?3 WHERE (userId = ?1 AND friendId = ?2) OR (userId = ?2 AND friendId = ?1)',
      me,
      userId,
      v,
    )
    tellOfEachOther(call, me, userId, v)
  }),

  setBlackList: operation([text, flag], (call, userId, blocked) => {
    requireOther(call, userId)
    const v = call.v()
    run(
      call.db,
      'INSERT OR REPLACE INTO block (userId, blockedId, blocked, v) VALUES (?, ?, ?, ?)',
      call.me,
      userId,
      Number(blocked),
      v,
    )
    call.tell([call.me], { blocks: blockRows(call.db, call.me, v) })
  }),
}

/** Makes two people friends, without a word in their conversation. Scenes begin with it. */
export function befriend(db: Database, oneId: string, otherId: string, v = 0) {
  for (const [userId, friendId] of [
    [oneId, otherId],
    [otherId, oneId],
  ] as const) {
    run(
      db,
      `INSERT INTO friend (userId, friendId, v) VALUES (?, ?, ?)
       ON CONFLICT DO UPDATE SET gone = 0, v = excluded.v`,
      userId,
      friendId,
      v,
    )
  }
}

/** The file helper is everybody's friend as it is: nothing can be done to that. */
function requireOther(call: Call, userId: string) {
  const user = userId === call.me || userId === FILE_HELPER ? undefined : getUser(call.db, userId)
  if (!user || user.deleted) throw new Refused(codes.unknown)
}

function isWaiting(db: Database, fromId: string, toId: string) {
  const sql = `SELECT 1 FROM request WHERE fromId = ? AND toId = ? AND status = ${RequestStatus.Waiting}`
  return !!first(db, sql, fromId, toId)
}

function answer(db: Database, fromId: string, toId: string, accept: boolean, v: number) {
  run(
    db,
    'UPDATE request SET status = ?, readStatus = 1, v = ? WHERE fromId = ? AND toId = ?',
    accept ? RequestStatus.Accepted : RequestStatus.Declined,
    v,
    fromId,
    toId,
  )
}

/** Hands two people what has changed between them, and who the other one is. */
function tellOfEachOther(call: Call, oneId: string, otherId: string, since: number) {
  for (const [userId, metId] of [
    [oneId, otherId],
    [otherId, oneId],
  ] as const) {
    call.tell([userId], {
      users: userRows(call.db, userId, [metId]),
      friends: friendRows(call.db, userId, since),
      requests: requestRows(call.db, userId, since),
    })
  }
}

/** Opens the conversation of two new friends with the words of the request. */
function greet(call: Call, askedBy: string, reason: string) {
  const { me } = call
  const conversation = { type: 0, target: askedBy, line: 0 }
  if (reason) {
    call.notice(askedBy, { ...conversation, target: me }, greetingText(reason))
    call.notice(me, conversation, greetingNotice)
  }
  call.notice(me, conversation, friendAddedNotice)
}
