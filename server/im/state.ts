import type { Database } from 'libsql'
import { type ConversationKey, NEWEST_MESSAGES } from '../../src/native/im/protocol'
import { changedMessages, newestMessages } from './history'
import { peopleRows } from './peopleRows'
import { all } from '../base/sql'

/** A conversation as JSON text. */
export const conversationRow = `json_object('v', v, 'conversation',
  json_object('type', type, 'target', target, 'line', line), 'isTop', isTop,
  'isSilent', json(iif(isSilent, 'true', 'false')), 'draft', draft, 'timestamp', timestamp, 'unreadCount',
  json_object('unread', unread, 'unreadMention', mentions, 'unreadMentionAll', mentionsOfAll),
  'readUid', readUid, 'clearedUid', clearedUid, 'gone', json(iif(gone, 'true', 'false')))`

/** What a phone is told when it connects; it was here last when `since` was the newest change. */
export function stateFrame(db: Database, me: string, since: number, newest: number) {
  const conversations = all<ConversationKey & { id: number; gone: number; row: string }>(
    db,
    `SELECT id, type, target, line, gone, ${conversationRow} AS row FROM conversation WHERE userId = ?`,
    me,
  )
  const messages: string[] = []
  const senders = new Set<string>()
  for (const { id, gone } of conversations) {
    // One that was put away may come back onto the list without a new message.
    const found = newestMessages(db, id, gone ? 1 : NEWEST_MESSAGES)
    if (found.rows) messages.push(found.rows)
    for (const sender of JSON.parse(found.senders)) senders.add(sender)
  }
  const changed = since ? changedMessages(db, me, since) : []
  const rows = conversations.map(({ row }) => row)
  const rest = JSON.stringify({
    t: 'state',
    now: Date.now(),
    newest,
    ...peopleRows(db, me, conversations, senders),
  })
  return `${rest.slice(0, -1)},"conversations":[${rows}],"messages":[${messages}],"changed":[${changed}]}`
}
