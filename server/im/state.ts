import type { Database } from 'libsql'
import { type ConversationKey, NEWEST_MESSAGES, type StateLists } from '../../src/native/im/protocol'
import { all, allIds } from '../base/sql'
import { commandsTo } from './commands'
import { namedIn } from './notices'
import { nameOf } from './numbers'
import { changedMessages, lastMessages, newestMessages, type Told } from './operations/history'
import { peopleState } from './peopleState'
import { readInParts } from './readInParts'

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

/** A line that brings no more than this in twenty seconds is none. */
const PART = 100_000

type Lists = Record<keyof StateLists, string[]>

const noLists = (): Lists => ({
  joined: [],
  conversations: [],
  messages: [],
  changed: [],
  passed: [],
  users: [],
  friends: [],
  requests: [],
  blocks: [],
  settings: [],
  groups: [],
  members: [],
  channels: [],
})

const texts = (lists: Lists) =>
  Object.entries(lists)
    .map(([kind, rows]) => `"${kind}":[${rows}]`)
    .join()

/**
 * What a phone is told when it connects: all that has changed since the number `seen`, or everything. It costs what it
 * tells, not what there is. A long state comes in parts, which are read as they are taken, and ends with the frame that
 * this returns. It holds no message after `newest`, but rows may have changed since: the phone hears of that once more,
 * and finds it known.
 */
export function* stateFrames(
  db: Database,
  me: string,
  seen: number | undefined,
  newest: number,
  id = '',
  longest = PART,
): Generator<string, string> {
  let lists = noLists()
  let length = 0
  for (const [kind, rows] of stateRows(db, me, seen, newest)) {
    for (const { row } of rows) {
      if (length && length + row.length > longest) {
        yield `{"t":"part","id":"${id}",${texts(lists)}}`
        lists = noLists()
        length = 0
      }
      lists[kind].push(row)
      length += row.length
    }
  }
  const head = { t: 'state', id, data: nameOf(db), now: Date.now(), newest, all: seen === undefined }
  return `${JSON.stringify(head).slice(0, -1)},${texts(lists)}}`
}

/** Rows as JSON texts, some at a time, with the list to which they belong. */
function* stateRows(
  db: Database,
  me: string,
  seen: number | undefined,
  newest: number,
): Generator<[keyof StateLists, { row: string }[]]> {
  const after = seen ?? -1
  const people = new Set<string>()
  const meet = ({ sender, naming }: Told) => {
    for (const id of [sender, ...(naming ? namedIn(JSON.parse(naming)) : [])]) people.add(id)
  }
  const recent = all<ConversationKey & { id: number }>(
    db,
    `SELECT id, type, target, line FROM conversation WHERE userId = ? AND v > ? AND gone = 0
     ORDER BY timestamp DESC LIMIT ${WITH_MESSAGES}`,
    me,
    after,
  )
  const ids = allIds<number>(db, 'SELECT id FROM conversation WHERE userId = ? AND v > ?', me, after)
  const others = new Set(ids)
  for (const { id, ...key } of recent) {
    const { messages, rest } = newestMessages(db, id, [after, newest], NEWEST_MESSAGES, ROOM)
    messages.forEach(meet)
    yield ['messages', messages]
    if (!rest) yield ['joined', [{ row: JSON.stringify(key) }]]
    if (messages.length) others.delete(id)
  }
  for (const messages of lastMessages(db, me, [after, newest], [...others])) {
    messages.forEach(meet)
    yield ['messages', messages]
  }
  if (seen !== undefined) {
    for (const rows of changedMessages(db, me, [seen, newest])) yield ['changed', rows]
    yield ['passed', commandsTo(db, me, seen, newest)]
  }
  const sql = `SELECT ${conversationRow} AS row FROM conversation WHERE id IN (SELECT value FROM json_each(?2))`
  for (const rows of readInParts<{ row: string }>(db, sql, me, ids)) yield ['conversations', rows]
  yield* peopleState(db, me, seen, people)
}
