import type { Database } from 'libsql'
import { contentHandling } from '../../src/cvk/messages/contentTypes'
import {
  type ConversationKey,
  ConversationType,
  isKept,
  type MessageRow,
  type Payload,
  PersistFlag,
} from '../../src/native/im/protocol'
import { FILE_HELPER, getUser } from '../accounts/users'
import { type Act, Refused } from './act'
import { codes } from './codes'
import { isCommand } from './commands'
import { isBlocked, listenerIds, maySpeak, memberIds, visitorIds } from './rights'
import { first, run } from '../base/sql'
import { addWords } from './words'

interface Letter {
  from: string
  /** as its author sees it */
  conversation: ConversationKey
  payload: Payload
  /** the key under which a client sent it */
  key?: number
  /** who gets it, if not all who are in the conversation */
  to?: Iterable<string>
  timestamp?: number
}

/** A single chat is named after the other one; all other conversations have the same name for everybody. */
export function seenBy(userId: string, from: string, conversation: ConversationKey): ConversationKey {
  const theirs = conversation.type === ConversationType.Single && userId !== from
  return theirs ? { ...conversation, target: from } : conversation
}

/**
 * Writes a message, everybody's copy of it and what that changes in their conversations. Whether it is kept and counted
 * follows from its type. The uid is 0 for what is only passed on, and not told to those who come back.
 */
export function post(act: Act, letter: Letter) {
  const { from, conversation, payload, key = 0, timestamp = act.now } = letter
  const receivers = new Set(letter.to ?? peopleIn(act.db, conversation, from))
  const flag = handling(payload)?.flag ?? PersistFlag.No_Persist
  const kept = isKept(flag)
  const uid = flag === PersistFlag.Transparent && !isCommand(payload) ? 0 : act.v()
  const content = JSON.stringify(payload)
  if (kept) {
    run(
      act.db,
      `INSERT INTO message (uid, v, key, sender, type, target, line, timestamp, contentType, text, payload)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      uid,
      uid,
      key,
      from,
      conversation.type,
      conversation.target,
      conversation.line,
      timestamp,
      payload.type,
      payload.searchableContent ?? '',
      content,
    )
    addWords(act.db, uid, payload.searchableContent ?? '')
  }
  for (const userId of receivers) {
    const own = userId === from
    const theirs = seenBy(userId, from, conversation)
    if (kept)
      copyTo(act, userId, theirs, uid, timestamp, !own && flag === PersistFlag.Persist_And_Count && payload)
    if (!act.isThere(userId)) continue
    const { content: _, ...row }: MessageRow = {
      v: uid,
      uid,
      key: own ? key : 0,
      conversation: theirs,
      from,
      timestamp,
      content: payload,
    }
    const text = `${JSON.stringify(row).slice(0, -1)},"content":${content}}`
    act.hand(userId, kept ? 'messages' : 'passed', text, own && key > 0)
  }
  return { uid, timestamp }
}

export const handling = (payload: Payload) => contentHandling[payload.type as keyof typeof contentHandling]

/**
 * Who gets what somebody writes into a conversation. Refuses those who may not write there now; `silently`: also members
 * who are muted can send what isn't read by anybody.
 */
export function readersOf(
  db: Database,
  conversation: ConversationKey,
  writer: string,
  silently = false,
): string[] {
  const { type, target } = conversation
  const everybody = peopleIn(db, conversation, writer)
  if (!everybody.includes(writer)) throw new Refused(codes.notAllowed)
  const isMuted = type === ConversationType.Group && !silently && !maySpeak(db, target, writer)
  if (isMuted) throw new Refused(codes.notAllowed)
  if (type === ConversationType.Single) {
    const other = getUser(db, target)
    if (!other || other.deleted || isBlocked(db, other.id, writer)) throw new Refused(codes.refused)
  }
  return everybody
}

/** Who gets what is written into a conversation. */
export function peopleIn(db: Database, { type, target }: ConversationKey, from: string): string[] {
  switch (type) {
    case ConversationType.Single:
      return target === FILE_HELPER ? [from] : [from, target]
    case ConversationType.Group:
      return memberIds(db, target)
    case ConversationType.Channel: {
      const owner = first<{ owner: string }>(
        db,
        'SELECT owner FROM channel WHERE channelId = ?',
        target,
      )?.owner
      if (owner === undefined) return []
      return owner === from ? [owner, ...listenerIds(db, target)] : [from, owner]
    }
    case ConversationType.ChatRoom:
      return visitorIds(db, target)
    default:
      return []
  }
}

function copyTo(
  act: Act,
  userId: string,
  { type, target, line }: ConversationKey,
  uid: number,
  timestamp: number,
  counted: Payload | false,
) {
  const named = counted && counted.mentionedType === 1 && counted.mentionedTargets?.includes(userId)
  const { id } = first<{ id: number }>(
    act.db,
    `INSERT INTO conversation (userId, type, target, line, timestamp, unread, mentions, mentionsOfAll, v)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET timestamp = max(timestamp, excluded.timestamp), unread = unread + excluded.unread,
       mentions = mentions + excluded.mentions, mentionsOfAll = mentionsOfAll + excluded.mentionsOfAll,
       gone = 0, v = excluded.v
     RETURNING id`,
    userId,
    type,
    target,
    line,
    timestamp,
    counted ? 1 : 0,
    named ? 1 : 0,
    counted && counted.mentionedType === 2 ? 1 : 0,
    uid,
  )!
  run(act.db, 'INSERT INTO copy (conversation, uid) VALUES (?, ?)', id, uid)
  act.tellConversation(id)
}
