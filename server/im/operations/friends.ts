import type { Database } from 'libsql'
import { getUser, isHelper } from '../../accounts/users'
import { flag, text, upTo, whole } from '../../base/checks'
import { first, run } from '../../base/sql'
import { approach } from '../approaches'
import { operation } from '../arguments'
import { Refused, type Act } from '../act'
import { codes } from '../codes'
import { friendAddedNotice, greetingNotice, greetingText } from '../notices'
import { blockRows, friendRows, requestRows, userRows } from '../peopleRows'
import { post } from '../posting'
import { isBlocked, isFriend } from '../rights'
import { conversations } from './conversations'

const RequestStatus = { Waiting: 0, Accepted: 1, Declined: 3 } as const

export const friends = {
  /** Whoever asks somebody who has asked them says yes to that. One that was made before a block is made anew. */
  sendFriendRequest: operation([text, upTo(200), upTo(1000)], (act, userId, reason, extra) => {
    const { db, me, now } = act
    requireOther(act, userId)
    if (isFriend(db, me, userId) || isBlocked(db, userId, me)) throw new Refused(codes.refused)
    if (!unblock(act, userId) && waitingRequest(db, me, userId)) throw new Refused(codes.alreadyAsked)
    approach(act, [userId])
    const v = act.v()
    const sql = `INSERT OR REPLACE INTO request (fromId, toId, reason, extra, status, readStatus, timestamp, v)
      VALUES (?, ?, ?, ?, ${RequestStatus.Waiting}, 0, ?, ?)`
    run(db, sql, me, userId, reason, extra, now, v)
    if (waitingRequest(db, userId, me)) friends.handleFriendRequest(act, userId, true)
    else tellOfEachOther(act, me, userId, v)
  }),

  handleFriendRequest: operation([text, flag], (act, userId, accept) => {
    const { db, me } = act
    const request = waitingRequest(db, userId, me)
    if (!request) throw new Refused(codes.unknown)
    if (accept && isBlocked(db, userId, me)) throw new Refused(codes.refused)
    const v = act.v()
    const status = accept ? RequestStatus.Accepted : RequestStatus.Declined
    const sql = `UPDATE request SET status = ?, readStatus = 1, v = ?
      WHERE fromId = ? AND toId = ? AND status = ${RequestStatus.Waiting}`
    run(db, sql, status, v, userId, me)
    if (accept) {
      unblock(act, userId)
      run(db, sql, status, v, me, userId)
      befriend(db, me, userId, v)
    }
    tellOfEachOther(act, me, userId, v)
    if (!accept) return
    act.tell([me], { online: act.online(me, [userId]) })
    act.tell([userId], { online: act.online(userId, [me]) })
    greet(act, userId, request.reason)
  }),

  /** Those that the phone knew: `seen` is the newest change that it had heard of. Without that, all. */
  clearUnreadFriendRequestStatus: operation([whole], (act, seen) => {
    const v = act.v()
    const sql = 'UPDATE request SET readStatus = 1, v = ? WHERE toId = ? AND readStatus = 0 AND v <= ?'
    run(act.db, sql, v, act.me, seen || v)
    act.tell([act.me], { requests: requestRows(act.db, act.me, v) })
  }),

  setFriendAlias: operation([text, upTo(60)], (act, userId, alias) => {
    requireOther(act, userId)
    const v = act.v()
    const sql = `INSERT INTO friend (userId, friendId, alias, gone, v) VALUES (?, ?, ?, 1, ?)
      ON CONFLICT DO UPDATE SET alias = excluded.alias, v = excluded.v`
    run(act.db, sql, act.me, userId, alias, v)
    act.tell([act.me], { friends: friendRows(act.db, act.me, v) })
  }),

  /** What the other one has ended a moment before is as the user wants it. */
  deleteFriend: operation([text], (act, userId) => {
    const { db, me } = act
    if (isHelper(userId)) throw new Refused(codes.unknown)
    if (!isFriend(db, me, userId)) return
    const v = act.v()
    const sql = 'UPDATE friend SET gone = 1, v = ? WHERE userId = ? AND friendId = ?'
    run(db, sql, v, me, userId)
    run(db, sql, v, userId, me)
    tellOfEachOther(act, me, userId, v)
  }),

  setBlackList: operation([text, flag], (act, userId, blocked) => {
    requireOther(act, userId)
    const v = act.v()
    const sql = 'INSERT OR REPLACE INTO block (userId, blockedId, blocked, v) VALUES (?, ?, ?, ?)'
    run(act.db, sql, act.me, userId, Number(blocked), v)
    act.tell([act.me], { blocks: blockRows(act.db, act.me, v) })
    const seesOnline = isFriend(act.db, userId, act.me) || act.isWatchedBy(userId)
    if (seesOnline) act.tell([userId], { online: act.online(userId, [act.me]) })
    act.reviewCalls([userId])
  }),
}

/** Makes two people friends, without a word in their conversation. Scenes begin with it. */
export function befriend(db: Database, oneId: string, otherId: string, v = 0) {
  const sql = `INSERT INTO friend (userId, friendId, v) VALUES (?, ?, ?)
    ON CONFLICT DO UPDATE SET gone = 0, v = excluded.v`
  run(db, sql, oneId, otherId, v)
  run(db, sql, otherId, oneId, v)
}

/** Whoever wants somebody as a friend has them on the blacklist no more. Tells whether they were there. */
function unblock(act: Act, userId: string) {
  const wasBlocked = isBlocked(act.db, act.me, userId)
  if (wasBlocked) friends.setBlackList(act, userId, false)
  return wasBlocked
}

/** What the helpers are to everybody stays as it is. */
function requireOther(act: Act, userId: string) {
  const user = userId === act.me || isHelper(userId) ? undefined : getUser(act.db, userId)
  if (!user || user.deleted) throw new Refused(codes.unknown)
}

function waitingRequest(db: Database, fromId: string, toId: string) {
  const sql = `SELECT reason FROM request WHERE fromId = ? AND toId = ? AND status = ${RequestStatus.Waiting}`
  return first<{ reason: string }>(db, sql, fromId, toId)
}

/** Hands two people what has changed between them, and who the other one is. */
function tellOfEachOther(act: Act, oneId: string, otherId: string, since: number) {
  const tell = (userId: string, met: string) =>
    act.tell([userId], {
      users: userRows(act.db, userId, [met]),
      friends: friendRows(act.db, userId, since),
      requests: requestRows(act.db, userId, since),
    })
  tell(oneId, otherId)
  tell(otherId, oneId)
}

/** Opens the conversation of two new friends with the words of the request. */
function greet(act: Act, askedBy: string, reason: string) {
  const { me } = act
  const conversation = { type: 0, target: askedBy, line: 0 }
  if (reason) {
    const letter = {
      from: askedBy,
      conversation: { ...conversation, target: me },
      payload: greetingText(reason),
    }
    const { uid } = post(act, letter)
    // Who says yes has read it in the request.
    conversations.readConversation(act, conversation, uid)
    post(act, { from: me, conversation, payload: greetingNotice })
  }
  post(act, { from: me, conversation, payload: friendAddedNotice })
}
