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
import { type Act, Refused } from '../act'
import { codes } from '../codes'
import { peopleIn, seenBy } from '../posting'
import { blockedIds, isBlocked } from '../rights'

const draft = upTo(MAX_ARGUMENTS)
const draftIfAny: Check<string | undefined> = (value) => (value == null ? undefined : draft(value))

/** What a user does with a conversation. A uid stands for the newest message that the user knows. */
export const conversations = {
  setConversationTop: operation([conversation, whole], (act, key, top) => {
    set(act, key, 'isTop', top)
  }),

  setConversationSlient: operation([conversation, flag], (act, key, silent) => {
    set(act, key, 'isSilent', silent ? 1 : 0)
  }),

  /** `known`: the draft whose place it takes, if not that of any. */
  setConversationDraft: operation([conversation, draft, draftIfAny], (act, key, written, known?) => {
    const stored = find(act.db, act.me, key)?.draft ?? ''
    const kept = keepBoth(stored, known ?? stored, written)
    if (kept.length > MAX_ARGUMENTS) throw new Refused(codes.refused)
    if (kept !== stored) changeConversation(act, act.me, key, 'draft = ?', kept)
  }),

  /** A phone's clock may be ahead, which would keep the conversation above all others until then. */
  setConversationTimestamp: operation([conversation, whole], (act, key, timestamp) => {
    changeConversation(act, act.me, key, 'timestamp = ?, gone = 0', Math.min(timestamp, act.now))
  }),

  readConversation: operation([conversation, whole], (act, key, uid) => {
    const known = find(act.db, act.me, key)
    if (!known || known.readUid >= uid) return
    changeConversation(act, act.me, key, 'readUid = ?, readDt = ?', uid, act.now)
    recount(act, known.id)
    if (keepsReadsPrivate(act.db, act.me)) return
    const blocked = blockedIds(act.db, act.me)
    for (const userId of others(act, key)) {
      if (blocked.includes(userId)) continue
      act.tell([userId], {
        read: [{ conversation: seenBy(userId, act.me, key), userId: act.me, readDt: act.now }],
      })
    }
  }),

  /** From the given message on; 0: from the last one received. */
  unreadConversation: operation([conversation, whole], (act, key, uid) => {
    const from = uid || lastReceived(act.db, find(act.db, act.me, key)?.id ?? 0)
    if (from) recount(act, changeConversation(act, act.me, key, 'readUid = ?', from - 1))
  }),

  /** What others wrote and the user doesn't know yet keeps the conversation on the list. */
  removeConversation: operation([conversation, whole, flag], (act, key, uid, clear) => {
    const id = changeConversation(
      act,
      act.me,
      key,
      `readUid = max(readUid, ?),
       gone = NOT EXISTS (SELECT 1 FROM copy JOIN message USING (uid)
         WHERE copy.conversation = id AND uid > ? AND copy.gone = 0 AND sender <> userId)`,
      uid,
      uid,
    )
    if (clear) clearMessages(act, key, uid)
    else recount(act, id)
  }),

  clearMessages: operation([conversation, whole], clearMessages),

  getConversationRead: operation([conversation], (act, key): ReadRow[] => {
    const { db, me } = act
    return all<{ userId: string; readDt: number }>(
      db,
      `SELECT userId, readDt FROM conversation
       WHERE target = ? AND type = ? AND line = ? AND userId IN (SELECT value FROM json_each(?)) AND readDt > 0`,
      key.type === ConversationType.Single ? me : key.target,
      key.type,
      key.line,
      JSON.stringify(others(act, key)),
    )
      .filter(({ userId }) => !keepsReadsPrivate(db, userId) && !isBlocked(db, userId, me))
      .map((row) => ({ ...row, conversation: key }))
  }),
}

/**
 * What has waited for a line leaves alone what another phone has set since. Nothing was set at a time that is still to
 * come: the clock was wrong then.
 */
function set(act: Act, key: ConversationKey, field: LastSet['field'], value: number) {
  const { db, me, phone, madeAt, now } = act
  const sql = `SELECT 1 FROM lastSet
    WHERE conversation = ? AND field = ? AND phone <> ? AND time > ? AND time <= ?`
  const known = find(db, me, key)
  if (known && first(db, sql, known.id, field, phone, madeAt, now)) throw new Refused(codes.refused)
  const id = changeConversation(act, me, key, `${field} = ?`, value)
  run(db, 'INSERT OR REPLACE INTO lastSet VALUES (?, ?, ?, ?)', id, field, madeAt, phone)
}

/** Who else is in a conversation; nobody for somebody who isn't in it. */
function others({ db, me }: Act, key: ConversationKey) {
  const people = peopleIn(db, key, me)
  return people.includes(me) ? people.filter((userId) => userId !== me) : []
}

function clearMessages(act: Act, key: ConversationKey, uid: number) {
  const id = changeConversation(act, act.me, key, 'clearedUid = max(clearedUid, ?)', uid)
  run(act.db, 'DELETE FROM copy WHERE conversation = ? AND uid <= ?', id, uid)
  recount(act, id)
}

/** Sets columns of a user's conversation, which is made when there is none, and answers its id. */
export function changeConversation(
  act: Act,
  userId: string,
  conversation: ConversationKey,
  set: string,
  ...values: (string | number)[]
) {
  const { type, target, line } = conversation
  const v = act.v()
  const insert = 'INSERT INTO conversation (userId, type, target, line, v) VALUES (?, ?, ?, ?, ?)'
  const update = `ON CONFLICT DO UPDATE SET v = excluded.v RETURNING id`
  const { id } = first<{ id: number }>(act.db, `${insert} ${update}`, userId, type, target, line, v)!
  run(act.db, `UPDATE conversation SET ${set} WHERE id = ?`, ...values, id)
  act.tellConversation(id)
  if (userId === act.me) act.tellElsewhere(conversation)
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
export function recount(act: Act, id: number) {
  run(
    act.db,
    `UPDATE conversation SET (unread, mentions, mentionsOfAll) = (
       SELECT count(*),
         count(iif(payload ->> 'mentionedType' = 1
           AND userId IN (SELECT value FROM json_each(payload, '$.mentionedTargets')), 1, NULL)),
         count(iif(payload ->> 'mentionedType' = 2, 1, NULL))
       FROM copy JOIN message USING (uid)
       WHERE copy.conversation = id AND uid > readUid AND copy.gone = 0 AND sender <> userId
         AND contentType IN (${counted})), v = ?
     WHERE id = ?`,
    act.v(),
    id,
  )
  act.tellConversation(id)
}

export function keepsReadsPrivate(db: Database, userId: string) {
  const sql = `SELECT value FROM setting WHERE userId = ? AND scope = '${SettingScope.DisableReceipt}' AND key = ''`
  return first<{ value: string }>(db, sql, userId)?.value === '1'
}
