import type { Database } from 'libsql'
import { MessageContentType } from '../../../src/cvk/messages/contentTypes'
import { ConversationType, isTooLong, type Payload } from '../../../src/native/im/protocol'
import { ids, text, whole } from '../../base/checks'
import { afterCommit } from '../../base/database'
import { all, first, run } from '../../base/sql'
import { conversation, operation } from '../arguments'
import { approach } from '../approaches'
import { Refused, type Act } from '../act'
import { codes } from '../codes'
import { keepCommand } from '../commands'
import { handling, post, readersOf } from '../posting'
import { isBlocked, isManager } from '../rights'
import { removeWords } from '../words'
import { recount } from './conversations'
import { FIRST_KEY, messageOf, ofUser, uidOf } from './history'

export const messages = {
  /** To those in the conversation, or only to some of them. */
  sendMessage: operation([conversation, payload, ids], (act, key, content, to) => {
    const { db, me } = act
    if (!handling(content)?.fromClients) throw new Refused(codes.notAllowed)
    const asksToJoin = content.type === MessageContentType.VOIP_Join_Call_Request
    const everybody = readersOf(db, key, me, asksToJoin)
    const receivers = to.length
      ? everybody.filter((userId) => userId === me || (to.includes(userId) && !isBlocked(db, userId, me)))
      : everybody
    if (to.length) content.to = to.filter((userId) => everybody.includes(userId))
    approach(act, receivers, 1)
    const hears =
      (key.type === ConversationType.Single && act.robots.get(key.target)) ||
      (key.type === ConversationType.ChatRoom && act.doors.get(key.target)?.hears)
    if (hears) afterCommit(() => void hears(me, content))
    const sent = post(act, { from: me, conversation: key, payload: content, key: act.key, to: receivers })
    if (!to.length) keepCommand(act, { ...sent, v: sent.uid, key: 0, conversation: key, from: me, content })
    return sent
  }),

  /** Puts a notice in the place of a message. What it said goes to its sender alone. */
  recall: operation([whole], (act, uid) => {
    putNotice(act, mayTakeBack(act, uid))
  }),

  /**
   * Takes back a message that the user deleted while it was on its way, known by its key. Who hasn't heard of it
   * never will; for the others a notice takes its place.
   */
  withdrawMessage: operation([conversation, whole], (act, _key, id) => {
    const { db, me } = act
    const message = storedMessage(db, uidOf(db, me, id))
    if (!message) return answerInAdvance(act, id)
    if (message.sender !== me) throw new Refused(codes.notAllowed)
    for (const holder of holders(db, message)) {
      if (holder.userId !== me && act.hasHeard(holder.userId, message.uid)) continue
      deleteCopy(act, holder, message.uid)
      comeDown(act, holder, message)
    }
    putNotice(act, message)
  }),

  /** Takes everybody's copy away. */
  deleteRemoteMessage: operation([whole], (act, uid) => {
    for (const holder of holders(act.db, mayTakeBack(act, uid))) deleteCopy(act, holder, uid)
  }),

  /** Takes the user's own copy away, on all phones. Some say in which chat it is, but the message knows. */
  deleteMessage: operation([(key) => key, whole], (act, _key, id) => {
    const { db, me } = act
    const uid = uidOf(db, me, id)
    const sql = `SELECT c.userId, c.id AS conversationId FROM ${ofUser} WHERE m.uid = ?2`
    const own = first<Holder>(db, sql, me, uid)
    if (own) deleteCopy(act, own, uid)
    else answerInAdvance(act, id)
  }),
}

interface StoredMessage {
  uid: number
  sender: string
  type: number
  target: string
  line: number
  timestamp: number
  contentType: number
  payload: string
}

interface Holder {
  userId: string
  conversationId: number
}

const payloadFields = {
  type: whole,
  searchableContent: text,
  pushContent: text,
  pushData: text,
  content: text,
  binaryContent: text,
  localContent: text,
  mediaType: whole,
  remoteMediaUrl: text,
  localMediaPath: text,
  mentionedType: whole,
  mentionedTargets: ids,
  extra: text,
}

/** Only these fields travel: others may be so made that the database can't read them again. */
function payload(value: unknown): Payload {
  const given = Object(value)
  const present = Object.entries(payloadFields).filter(([field]) => given[field] !== undefined)
  const known = Object.fromEntries(present.map(([field, check]) => [field, check(given[field])]))
  if (known.type === undefined) throw new Refused(codes.malformed)
  const payload = known as unknown as Payload
  if (isTooLong(payload)) throw new Refused(codes.refused)
  return payload
}

function storedMessage(db: Database, uid: number) {
  return first<StoredMessage>(db, 'SELECT * FROM message WHERE uid = ?', uid)
}

/** A message that is still on its way here finds its answer under its key, and is not written. */
function answerInAdvance({ db, me }: Act, key: number) {
  if (key >= FIRST_KEY) run(db, `INSERT OR IGNORE INTO written VALUES (?, ?, 'null')`, me, key)
}

/** Changes what a message says. One that was taken back stays a notice. */
export function rewrite(act: Act, uid: number, payload: Payload) {
  const { db } = act
  const message = storedMessage(db, uid)
  if (message?.contentType !== payload.type) return
  run(db, 'UPDATE message SET v = ?, payload = ? WHERE uid = ?', act.v(), JSON.stringify(payload), uid)
  for (const { userId } of holders(db, message)) {
    act.tell([userId], { messages: [messageOf(db, userId, uid)!] })
  }
}

/** Puts the notice of a recall in a message's place. */
function putNotice(act: Act, message: StoredMessage) {
  const { db, me } = act
  const { uid, sender, timestamp, contentType } = message
  if (contentType === MessageContentType.RecallMessage_Notification) return
  const old: Payload = JSON.parse(message.payload)
  const about = { s: sender, t: old.type, ts: timestamp }
  const said = { ...about, sc: old.searchableContent, c: old.content, e: old.extra }
  const notice = {
    type: MessageContentType.RecallMessage_Notification,
    content: me,
    binaryContent: btoa(`${uid}`),
  }
  run(
    db,
    `UPDATE message SET v = ?, contentType = ?, text = '', payload = ?, senderPayload = ? WHERE uid = ?`,
    act.v(),
    notice.type,
    JSON.stringify({ ...notice, extra: JSON.stringify(about) }),
    JSON.stringify({ ...notice, extra: JSON.stringify(said) }),
    uid,
  )
  removeWords(db, uid)
  for (const { userId, conversationId } of holders(db, message)) {
    recount(act, conversationId)
    act.tell([userId], { messages: [messageOf(db, userId, uid)!] })
  }
}

/** Puts a conversation back to where it stood on the list before a message that has been withdrawn. */
function comeDown({ db }: Act, { conversationId }: Holder, { timestamp }: StoredMessage) {
  run(
    db,
    `UPDATE conversation SET timestamp = coalesce(
       (SELECT m.timestamp FROM copy JOIN message m USING (uid)
        WHERE copy.conversation = id AND copy.gone = 0 ORDER BY uid DESC LIMIT 1), iif(clearedUid, timestamp, 0))
     WHERE id = ? AND timestamp = ?`,
    conversationId,
    timestamp,
  )
}

/** A minute, and what a slow line takes. */
const TAKE_BACK_WITHIN = 70_000

/** Authors take back what they have just written, the owner and the managers of a group everything. */
function mayTakeBack({ db, me, now }: Act, uid: number) {
  const message = storedMessage(db, uid)
  if (!message || !messageOf(db, me, uid)) throw new Refused(codes.unknown)
  const manages = message.type === ConversationType.Group && isManager(db, message.target, me)
  const isOwn = message.sender === me && now - message.timestamp < TAKE_BACK_WITHIN
  if (!isOwn && !manages) throw new Refused(codes.notAllowed)
  return message
}

function holders(db: Database, { uid, sender, type, target, line }: StoredMessage) {
  const names = type === ConversationType.Single ? [target, sender] : [target]
  return all<Holder>(
    db,
    `SELECT userId, id AS conversationId FROM conversation JOIN copy ON copy.conversation = id AND uid = ?
     WHERE type = ? AND line = ? AND target IN (SELECT value FROM json_each(?)) AND copy.gone = 0`,
    uid,
    type,
    line,
    JSON.stringify(names),
  )
}

function deleteCopy(act: Act, { userId, conversationId }: Holder, uid: number) {
  const v = act.v()
  run(act.db, 'UPDATE copy SET gone = ? WHERE conversation = ? AND uid = ?', v, conversationId, uid)
  recount(act, conversationId)
  act.tell([userId], { messages: [{ uid, v, gone: true }] })
}
