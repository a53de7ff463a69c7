import type { Database } from 'libsql'
import type { ConversationKey } from '../../src/native/im/protocol'
import { changedMessages, newestMessages } from './history'
import { peopleRows } from './peopleRows'
import { all } from './sql'

const MESSAGES_EACH = 20

/** A conversation as JSON text. */
export const conversationRow = `json_object('v', v, 'conversation',
  json_object('type', type, 'target', target, 'line', line), 'isTop', isTop,
  'isSilent', json(iif(isSilent, 'true', 'false')), 'draft', draft, 'timestamp', timestamp, 'unreadCount',
  json_object('unread', unread, 'unreadMention', mentions, 'unreadMentionAll', mentionsOfAll),
  'readUid', readUid, 'clearedUid', clearedUid, 'gone', json(iif(gone, 'true', 'false')))`

/** All that a user may know, as the JSON text of `Rows`; of older messages what has changed since. */
export function stateOf(db: Database, me: string, since: number) {
  const conversations = all<ConversationKey & { id: number; gone: number; row: string }>(
    db,
    `SELECT id, type, target, line, gone, ${conversationRow} AS row FROM conversation WHERE userId = ?`,
    me,
  )
  const messages = since ? changedMessages(db, me, since) : []
  const senders = new Set<string>()
  for (const { id, gone } of conversations) {
    if (gone) continue
    const newest = newestMessages(db, id, MESSAGES_EACH)
    if (newest.rows !== '[]') messages.push(newest.rows.slice(1, -1))
    for (const sender of JSON.parse(newest.senders)) senders.add(sender)
  }
  const people = JSON.stringify(peopleRows(db, me, conversations, senders)).slice(0, -1)
  const rows = conversations.map(({ row }) => row)
  return `${people},"conversations":[${rows.join()}],"messages":[${messages.join()}]}`
}
