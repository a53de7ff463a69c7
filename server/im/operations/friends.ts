import type { Database } from 'libsql'
import { getUser, isHelper } from '../../accounts/users'
import { flag, text, upTo } from '../../base/checks'
import { first, run } from '../../base/sql'
import { approach } from '../approaches'
import { operation } from '../arguments'
import { Refused, type Call } from '../call'
import { codes } from '../codes'
import { friendAddedNotice, greetingNotice, greetingText } from '../notices'
import { blockRows, friendRows, requestRows, userRows } from '../peopleRows'
import { post } from '../posting'
import { isBlocked, isFriend } from '../rights'
import { conversations } from './conversations'

const RequestStatus = { Waiting: 0, Accepted: 1, Declined: 3 } as const

export const friends = {
  /** Whoever asks somebody who has asked them says yes to that. */
  sendFriendRequest: operation([text, upTo(200), upTo(1000)], (call, userId, reason, extra) => {
    const { db, me, now } = call
    requireOther(call, userId)
    if (isFriend(db, me, userId) || isBlocked(db, userId, me)) throw new Refused(codes.refused)
    if (waitingRequest(db, me, userId)) throw new Refused(codes.alreadyAsked)
    approach(call, [userId])
    const v = call.v()
    const sql = `INSERT OR REPLACE INTO request (fromId, toId, reason, extra, status, readStatus, timestamp, v)
      VALUES (?, ?, ?, ?, ${RequestStatus.Waiting}, 0, ?, ?)`
    run(db, sql, me, userId, reason, extra, now, v)
    if (waitingRequest(db, userId, me)) friends.handleFriendRequest(call, userId, true)
    else tellOfEachOther(call, me, userId, v)
  }),

  handleFriendRequest: operation([text, flag], (call, userId, accept) => {
    const { db, me } = call
    const request = waitingRequest(db, userId, me)
    if (!request) throw new Refused(codes.unknown)
    if (accept && isBlocked(db, userId, me)) throw new Refused(codes.refused)
    const v = call.v()
    const status = accept ? RequestStatus.Accepted : RequestStatus.Declined
    const sql = `UPDATE request SET status = ?, readStatus = 1, v = ?
      WHERE fromId = ? AND toId = ? AND status = ${RequestStatus.Waiting}`
    run(db, sql, status, v, userId, me)
    if (accept) {
      run(db, sql, status, v, me, userId)
      befriend(db, me, userId, v)
    }
    tellOfEachOther(call, me, userId, v)
    if (!accept) return
    call.tell([me], { online: call.online(me, [userId]) })
    call.tell([userId], { online: call.online(userId, [me]) })
    greet(call, userId, request.reason)
  }),

  clearUnreadFriendRequestStatus: operation([], (call) => {
    const v = call.v()
    run(call.db, 'UPDATE request SET readStatus = 1, v = ? WHERE toId = ? AND readStatus = 0', v, call.me)
    call.tell([call.me], { requests: requestRows(call.db, call.me, v) })
  }),

  setFriendAlias: operation([text, upTo(60)], (call, userId, alias) => {
    requireOther(call, userId)
    const v = call.v()
    const sql = `INSERT INTO friend (userId, friendId, alias, gone, v) VALUES (?, ?, ?, 1, ?)
      ON CONFLICT DO UPDATE SET alias = excluded.alias, v = excluded.v`
    run(call.db, sql, call.me, userId, alias, v)
    call.tell([call.me], { friends: friendRows(call.db, call.me, v) })
  }),

  deleteFriend: operation([text], (call, userId) => {
    const { db, me } = call
    if (!isFriend(db, me, userId)) throw new Refused(codes.unknown)
    const v = call.v()
    const sql = 'UPDATE friend SET gone = 1, v = ? WHERE userId = ? AND friendId = ?'
    run(db, sql, v, me, userId)
    run(db, sql, v, userId, me)
    tellOfEachOther(call, me, userId, v)
  }),

  setBlackList: operation([text, flag], (call, userId, blocked) => {
    requireOther(call, userId)
    const v = call.v()
    const sql = 'INSERT OR REPLACE INTO block (userId, blockedId, blocked, v) VALUES (?, ?, ?, ?)'
    run(call.db, sql, call.me, userId, Number(blocked), v)
    call.tell([call.me], { blocks: blockRows(call.db, call.me, v) })
    const seesOnline = isFriend(call.db, userId, call.me) || call.watchers.get(call.me)?.has(userId)
    if (seesOnline) call.tell([userId], { online: call.online(userId, [call.me]) })
    call.reviewCalls([userId])
  }),
}

/** Makes two people friends, without a word in their conversation. Scenes begin with it. */
export function befriend(db: Database, oneId: string, otherId: string, v = 0) {
  const sql = `INSERT INTO friend (userId, friendId, v) VALUES (?, ?, ?)
    ON CONFLICT DO UPDATE SET gone = 0, v = excluded.v`
  run(db, sql, oneId, otherId, v)
  run(db, sql, otherId, oneId, v)
}

/** What the helpers are to everybody stays as it is. */
function requireOther(call: Call, userId: string) {
  const user = userId === call.me || isHelper(userId) ? undefined : getUser(call.db, userId)
  if (!user || user.deleted) throw new Refused(codes.unknown)
}

function waitingRequest(db: Database, fromId: string, toId: string) {
  const sql = `SELECT reason FROM request WHERE fromId = ? AND toId = ? AND status = ${RequestStatus.Waiting}`
  return first<{ reason: string }>(db, sql, fromId, toId)
}

/** Hands two people what has changed between them, and who the other one is. */
function tellOfEachOther(call: Call, oneId: string, otherId: string, since: number) {
  const tell = (userId: string, met: string) =>
    call.tell([userId], {
      users: userRows(call.db, userId, [met]),
      friends: friendRows(call.db, userId, since),
      requests: requestRows(call.db, userId, since),
    })
  tell(oneId, otherId)
  tell(otherId, oneId)
}

/** Opens the conversation of two new friends with the words of the request. */
function greet(call: Call, askedBy: string, reason: string) {
  const { me } = call
  const conversation = { type: 0, target: askedBy, line: 0 }
  if (reason) {
    const letter = {
      from: askedBy,
      conversation: { ...conversation, target: me },
      payload: greetingText(reason),
    }
    const { uid } = post(call, letter)
    // Who says yes has read it in the request.
    conversations.readConversation(call, conversation, uid)
    post(call, { from: me, conversation, payload: greetingNotice })
  }
  post(call, { from: me, conversation, payload: friendAddedNotice })
}
