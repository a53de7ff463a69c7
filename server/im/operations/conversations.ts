import type { Database } from 'libsql'
import { contentHandling } from '../../../src/cvk/messages/contentTypes'
import { keepBoth } from '../../../src/native/im/keepBoth'
import {
  type ConversationKey,
  ConversationType,
  type LastSet,
  MAX_ARGUMENTS,
  PersistFlag,
  type ReadRow,
  SettingScope,
} from '../../../src/native/im/protocol'
import { type Check, flag, upTo, whole } from '../../base/checks'
import { all, first, run } from '../../base/sql'
import { conversation, operation } from '../arguments'
import { type Call, Refused } from '../call'
import { codes } from '../codes'
import { peopleIn, seenBy } from '../posting'
import { blockedIds, isBlocked } from '../rights'

const draft = upTo(MAX_ARGUMENTS)
const draftIfAny: Check<string | undefined> = (value) => (value == null ? undefined : draft(value))

/** What a user does with a conversation. A uid stands for the newest message that the user knows. */
export const conversations = {
  setConversationTop: operation([conversation, whole], (call, key, top) => {
    set(call, key, 'isTop', top)
  }),

  setConversationSlient: operation([conversation, flag], (call, key, silent) => {
    set(call, key, 'isSilent', silent ? 1 : 0)
  }),

  /** `known`: the draft whose place it takes, if not that of any. */
  setConversationDraft: operation([conversation, draft, draftIfAny], (call, key, written, known?) => {
    const stored = find(call.db, call.me, key)?.draft ?? ''
    const kept = keepBoth(stored, known ?? stored, written)
    if (kept.length > MAX_ARGUMENTS) throw new Refused(codes.refused)
    if (kept !== stored) changeConversation(call, call.me, key, 'draft = ?', kept)
  }),

  /** A phone's clock may be ahead, which would keep the conversation above all others until then. */
  setConversationTimestamp: operation([conversation, whole], (call, key, timestamp) => {
    changeConversation(call, call.me, key, 'timestamp = ?, gone = 0', Math.min(timestamp, call.now))
  }),

  readConversation: operation([conversation, whole], (call, key, uid) => {
    const known = find(call.db, call.me, key)
    if (!known || known.readUid >= uid) return
    changeConversation(call, call.me, key, 'readUid = ?, readDt = ?', uid, call.now)
    recount(call, known.id)
    if (keepsReadsPrivate(call.db, call.me)) return
    const blocked = blockedIds(call.db, call.me)
    for (const userId of others(call, key)) {
      if (blocked.includes(userId)) continue
      call.tell([userId], {
        read: [{ conversation: seenBy(userId, call.me, key), userId: call.me, readDt: call.now }],
      })
    }
  }),

  /** From the given message on; 0: from the last one received. */
  unreadConversation: operation([conversation, whole], (call, key, uid) => {
    const from = uid || lastReceived(call.db, find(call.db, call.me, key)?.id ?? 0)
    if (from) recount(call, changeConversation(call, call.me, key, 'readUid = ?', from - 1))
  }),

  /** What others wrote and the user doesn't know yet keeps the conversation on the list. */
  removeConversation: operation([conversation, whole, flag], (call, key, uid, clear) => {
    const id = changeConversation(
      call,
      call.me,
      key,
      `readUid = max(readUid, ?),
       gone = NOT EXISTS (SELECT 1 FROM copy JOIN message USING (uid)
         WHERE copy.conversation = id AND uid > ? AND copy.gone = 0 AND sender <> userId)`,
      uid,
      uid,
    )
    if (clear) clearMessages(call, key, uid)
    else recount(call, id)
  }),

  clearMessages: operation([conversation, whole], clearMessages),

  getConversationRead: operation([conversation], (call, key): ReadRow[] => {
    const { db, me } = call
    return all<{ userId: string; readDt: number }>(
      db,
      `SELECT userId, readDt FROM conversation
       WHERE target = ? AND type = ? AND line = ? AND userId IN (SELECT value FROM json_each(?)) AND readDt > 0`,
      key.type === ConversationType.Single ? me : key.target,
      key.type,
      key.line,
      JSON.stringify(others(call, key)),
    )
      .filter(({ userId }) => !keepsReadsPrivate(db, userId) && !isBlocked(db, userId, me))
      .map((row) => ({ ...row, conversation: key }))
  }),
}

/**
 * What has waited for a line leaves alone what another phone has set since. Nothing was set at a time that is still to
 * come: the clock was wrong then.
 */
function set(call: Call, key: ConversationKey, field: LastSet['field'], value: number) {
  const { db, me, phone, madeAt, now } = call
  const sql = `SELECT 1 FROM lastSet
    WHERE conversation = ? AND field = ? AND phone <> ? AND time > ? AND time <= ?`
  const known = find(db, me, key)
  if (known && first(db, sql, known.id, field, phone, madeAt, now)) throw new Refused(codes.refused)
  const id = changeConversation(call, me, key, `${field} = ?`, value)
  run(db, 'INSERT OR REPLACE INTO lastSet VALUES (?, ?, ?, ?)', id, field, madeAt, phone)
}

/** Who else is in a conversation; nobody for somebody who isn't in it. */
function others({ db, me }: Call, key: ConversationKey) {
  const people = peopleIn(db, key, me)
  return people.includes(me) ? people.filter((userId) => userId !== me) : []
}

function clearMessages(call: Call, key: ConversationKey, uid: number) {
  const id = changeConversation(call, call.me, key, 'clearedUid = max(clearedUid, ?)', uid)
  run(call.db, 'DELETE FROM copy WHERE conversation = ? AND uid <= ?', id, uid)
  recount(call, id)
}

/** Sets columns of a user's conversation, which is made when there is none, and answers its id. */
export function changeConversation(
  call: Call,
  userId: string,
  conversation: ConversationKey,
  set: string,
  ...values: (string | number)[]
) {
  const { type, target, line } = conversation
  const v = call.v()
  const insert = 'INSERT INTO conversation (userId, type, target, line, v) VALUES (?, ?, ?, ?, ?)'
  const update = `ON CONFLICT DO UPDATE SET v = excluded.v RETURNING id`
  const { id } = first<{ id: number }>(call.db, `${insert} ${update}`, userId, type, target, line, v)!
  run(call.db, `UPDATE conversation SET ${set} WHERE id = ?`, ...values, id)
  call.tellConversation(id)
  if (userId === call.me) call.tellElsewhere(conversation)
  return id
}

export function find(db: Database, userId: string, { type, target, line }: ConversationKey) {
  return first<{ id: number; readUid: number; draft: string }>(
    db,
    'SELECT id, readUid, draft FROM conversation WHERE userId = ? AND target = ? AND type = ? AND line = ?',
    userId,
    target,
    type,
    line,
  )
}

const counted = Object.entries(contentHandling)
  .filter(([, { flag }]) => flag === PersistFlag.Persist_And_Count)
  .map(([type]) => type)

function lastReceived(db: Database, id: number) {
  return first<{ uid: number }>(
    db,
    `SELECT uid FROM copy JOIN message USING (uid) JOIN conversation ON id = copy.conversation
     WHERE id = ? AND copy.gone = 0 AND sender <> userId AND contentType IN (${counted}) ORDER BY uid DESC LIMIT 1`,
    id,
  )?.uid
}

/** Counts anew what is unread, after something else than a new message has changed it. */
export function recount(call: Call, id: number) {
  run(
    call.db,
    `UPDATE conversation SET (unread, mentions, mentionsOfAll) = (
       SELECT count(*),
         count(iif(payload ->> 'mentionedType' = 1
           AND userId IN (SELECT value FROM json_each(payload, '$.mentionedTargets')), 1, NULL)),
         count(iif(payload ->> 'mentionedType' = 2, 1, NULL))
       FROM copy JOIN message USING (uid)
       WHERE copy.conversation = id AND uid > readUid AND copy.gone = 0 AND sender <> userId
         AND contentType IN (${counted})), v = ?
     WHERE id = ?`,
    call.v(),
    id,
  )
  call.tellConversation(id)
}

export function keepsReadsPrivate(db: Database, userId: string) {
  const sql = `SELECT value FROM setting WHERE userId = ? AND scope = '${SettingScope.DisableReceipt}' AND key = ''`
  return first<{ value: string }>(db, sql, userId)?.value === '1'
}
