import type { Database } from 'libsql'
import { type ConversationKey, NEWEST_MESSAGES } from '../../src/native/im/protocol'
import { all, first } from '../base/sql'
import { changedMessages, type FoundMessages, lastMessages, newestMessages } from './operations/history'
import { peopleState } from './peopleState'

/** So many conversations come with their newest messages, the others with what their rows show. */
const WITH_MESSAGES = 50
/** So many bytes of messages come along for each of them. */
const ROOM = 64 * 1024

/** A conversation as JSON text. */
export const conversationRow = `json_object('v', v, 'conversation',
  json_object('type', type, 'target', target, 'line', line), 'isTop', isTop,
  'isSilent', json(iif(isSilent, 'true', 'false')), 'draft', draft, 'timestamp', timestamp, 'unreadCount',
  json_object('unread', unread, 'unreadMention', mentions, 'unreadMentionAll', mentionsOfAll),
  'readUid', readUid, 'clearedUid', clearedUid, 'gone', json(iif(gone, 'true', 'false')))`

/**
 * What a phone is told when it connects: all that has changed since the number `seen`, or everything. It costs what it
 * tells, not what there is.
 */
export function stateFrame(db: Database, me: string, seen: number | undefined, newest: number) {
  const after = seen ?? -1
  const messages = messagesAfter(db, me, after)
  const conversations = first<{ texts: string | null }>(
    db,
    `SELECT group_concat(${conversationRow}) AS texts FROM conversation WHERE userId = ? AND v > ?`,
    me,
    after,
  )!.texts
  const head = { t: 'state', now: Date.now(), newest, all: seen === undefined, joined: messages.joined }
  const changed = seen === undefined ? [] : changedMessages(db, me, seen)
  return `${JSON.stringify(head).slice(0, -1)},"conversations":[${conversations ?? ''}],"messages":[${messages.texts}],
"changed":[${changed}],${peopleState(db, me, seen, messages.senders)}}`
}

function messagesAfter(db: Database, me: string, after: number) {
  const recent = all<ConversationKey & { id: number }>(
    db,
    `SELECT id, type, target, line FROM conversation WHERE userId = ? AND v > ? AND gone = 0
     ORDER BY timestamp DESC LIMIT ${WITH_MESSAGES}`,
    me,
    after,
  )
  const texts: string[] = []
  const senders = new Set<string>()
  const joined: ConversationKey[] = []
  const add = (found: FoundMessages) => {
    if (found.texts) texts.push(found.texts)
    for (const sender of JSON.parse(found.senders)) senders.add(sender)
  }
  const done = recent.filter(({ id, ...key }) => {
    const found = newestMessages(db, id, after, NEWEST_MESSAGES, ROOM)
    add(found)
    if (!found.rest) joined.push(key)
    return !found.isEmpty
  })
  add(
    lastMessages(
      db,
      me,
      after,
      done.map(({ id }) => id),
    ),
  )
  return { texts, senders, joined }
}
