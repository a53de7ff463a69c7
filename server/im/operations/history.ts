import type { Database } from 'libsql'
import type { MessageRow, Wanted } from '../../../src/native/im/protocol'
import { count, listOf, text, whole } from '../../base/checks'
import { all, allIds, first } from '../../base/sql'
import { conversation, operation } from '../arguments'
import { namingTypes } from '../notices'
import { readInParts } from '../readInParts'
import { having, phrase } from '../words'
import { find } from './conversations'

/**
 * A message as JSON text, as the owner of the conversation `c` sees it. What a recalled message said, its
 * sender alone still sees.
 */
const row = `json_object('v', m.v, 'uid', m.uid, 'key', iif(m.sender = c.userId, m.key, 0),
  'conversation', json_object('type', c.type, 'target', c.target, 'line', c.line), 'from', m.sender,
  'timestamp', m.timestamp,
  'content', json(iif(m.sender = c.userId, coalesce(m.senderPayload, m.payload), m.payload)))`

/** Longer messages are cut down to what a list shows of them, and that is in their short parts. */
const LONG = 3000
const ifShort = (part: string) =>
  `'${part}', iif(length(m.payload ->> '${part}') <= 1000, m.payload ->> '${part}', NULL)`
const beginning = (part: string) => `'${part}', substr(m.payload ->> '${part}', 1, 1000)`
const cut = `json_object('localContent', NULL, 'pushData', NULL, 'mentionedTargets', NULL, 'to', NULL,
  ${ifShort('binaryContent')}, ${ifShort('extra')}, ${beginning('searchableContent')}, ${beginning('content')})`
const shortRow = `iif(octet_length(m.payload) <= ${LONG}, ${row},
  json_set(${row}, '$.cut', json('true'), '$.content', json_patch(m.payload, ${cut})))`

/** The messages in a conversation, or in many. */
const ofConversation = `copy JOIN message m USING (uid) JOIN conversation c ON c.id = copy.conversation AND copy.gone = 0`

/** The other way round: a message, or some, with the conversation in which the user `?1` has them. */
export const ofUser = `message m
  CROSS JOIN conversation c ON c.userId = ?1 AND c.type = m.type AND c.line = m.line
    AND c.target = iif(m.type = 0 AND m.sender <> ?1, m.sender, m.target)
  CROSS JOIN copy ON copy.conversation = c.id AND copy.uid = m.uid AND copy.gone = 0`

interface Found {
  row: string
}

/** In so many conversations something is found, and so many bytes of messages come along whole, the newest ones. */
const MOST_FOUND = 5000
const FOUND_ROOM = 4 * 1024 * 1024

/** Reading messages: those that the user holds a copy of. */
export const history = {
  getMessages: operation([conversation, wanted], ({ db, me }, key, { from = 0, time, after, ...wanted }) => {
    const id = find(db, me, key)?.id
    if (!id) return []
    const where = ['copy.conversation = ?']
    const values: (string | number)[] = [id]
    const add = (condition: string, value: string | number) => {
      where.push(condition)
      values.push(value)
    }
    const beyond = after ? '>' : '<'
    if (from) add(`uid ${beyond} ?`, uidOf(db, me, from))
    // Read both ways from a time, no message is left out.
    if (time !== undefined) add(`m.timestamp ${after ? '>' : '<='} ?`, time)
    if (wanted.types?.length)
      add('m.contentType IN (SELECT value FROM json_each(?))', JSON.stringify(wanted.types))
    if (wanted.withUser) add('m.sender = ?', wanted.withUser)
    if (wanted.keyword) add(`uid IN (${having('?')})`, phrase(wanted.keyword))
    const found = all<Found>(
      db,
      `SELECT ${row} AS row FROM ${ofConversation} WHERE ${where.join(' AND ')}
       ORDER BY uid ${after ? 'ASC' : 'DESC'} LIMIT ? OFFSET ?`,
      ...values,
      wanted.count,
      wanted.offset ?? 0,
    ).map(read)
    return after ? found : found.reverse()
  }),

  getMessage: operation([whole], ({ db, me }, id) => messageOf(db, me, uidOf(db, me, id))),

  /** The conversations in which something is found, with the message where it is a single one. */
  searchConversation: operation([text, listOf(whole), listOf(whole)], ({ db, me }, keyword, types, lines) => {
    const matching = keyword ? `m.uid IN (${having('?2')})` : '?2 IS NOT NULL'
    return all<Found & { count: number; timestamp: number }>(
      db,
      `SELECT iif(sum(octet_length(m.payload)) OVER (ORDER BY found.timestamp DESC) <= ${FOUND_ROOM}, ${row}, ${shortRow}) AS row,
           found.count, found.timestamp FROM
         (SELECT c.id, m.uid, count(*) AS count, max(m.timestamp) AS timestamp FROM ${ofUser}
          WHERE ${matching} AND c.type IN (SELECT value FROM json_each(?3))
            AND c.line IN (SELECT value FROM json_each(?4)) GROUP BY c.id) AS found
         JOIN message m USING (uid) JOIN conversation c USING (id)
       ORDER BY found.timestamp DESC LIMIT ${MOST_FOUND}`,
      me,
      phrase(keyword),
      JSON.stringify(types),
      JSON.stringify(lines),
    ).map(({ count, timestamp, ...found }) => ({ count, timestamp, message: read(found) }))
  }),
}

/** A message as JSON text, with those whom its readers have to know. */
export interface Told extends Found {
  sender: string
  /** what it says, where that may name others */
  naming: string | null
}

const people = `m.sender, iif(m.contentType IN (${namingTypes}), m.payload, NULL) AS naming`

/** After one uid, and up to another. */
type Span = [after: number, upTo: number]

/**
 * The newest messages of a conversation in a span, oldest first, as far as they have room; `rest` tells whether there are
 * others.
 */
export function newestMessages(
  db: Database,
  conversationId: number,
  span: Span,
  count: number,
  room: number,
) {
  const newest = all<Told | { row: null }>(
    db,
    `SELECT iif(size <= ?5, ${row}, NULL) AS row, ${people} FROM
       (SELECT uid, sum(octet_length(payload)) OVER (ORDER BY uid DESC) AS size FROM message WHERE uid IN
         (SELECT uid FROM copy WHERE conversation = ?1 AND uid > ?2 AND uid <= ?3 AND gone = 0 ORDER BY uid DESC LIMIT ?4))
     JOIN message m USING (uid) JOIN conversation c ON c.id = ?1 ORDER BY uid`,
    conversationId,
    ...span,
    count,
    room,
  )
  const messages = newest.filter((found): found is Told => found.row !== null)
  return { messages, rest: messages.length < newest.length || newest.length === count }
}

/** The last message that each of these conversations has in a span. */
export function lastMessages(db: Database, me: string, span: Span, conversationIds: number[]) {
  return readInParts<Told>(
    db,
    `SELECT ${shortRow} AS row, ${people}
     FROM conversation c JOIN message m ON m.uid =
       (SELECT uid FROM copy WHERE conversation = c.id AND uid <= ?4 AND gone = 0 ORDER BY uid DESC LIMIT 1)
     WHERE c.id IN (SELECT value FROM json_each(?2)) AND uid > ?3`,
    me,
    conversationIds,
    ...span,
  )
}

/** Older messages whose content was changed since, and those that the user has deleted since. */
export function* changedMessages(db: Database, me: string, [since, upTo]: Span): Generator<Found[]> {
  const changed = `SELECT m.uid AS id FROM ${ofUser} WHERE m.v > m.uid AND m.v > ?2 AND m.uid <= ?3`
  yield* readInParts<Found>(
    db,
    `SELECT ${row} AS row FROM ${ofUser} WHERE m.uid IN (SELECT value FROM json_each(?2))`,
    me,
    allIds<number>(db, changed, me, since, upTo),
  )
  yield all<Found>(
    db,
    `SELECT json_object('uid', uid, 'v', copy.gone, 'gone', json('true')) AS row
     FROM copy CROSS JOIN conversation ON id = copy.conversation
     WHERE copy.gone > 0 AND copy.gone > ?2 AND uid <= ?3 AND userId = ?1`,
    me,
    since,
    upTo,
  )
}

export function messageOf(db: Database, me: string, uid: number): MessageRow | undefined {
  const found = first<Found>(db, `SELECT ${row} AS row FROM ${ofUser} WHERE m.uid = ?2`, me, uid)
  return found && read(found)
}

/** A key is larger than every uid. */
export const FIRST_KEY = 2 ** 52

/** The uid of a message that is named by its uid or by the key under which `me` sent it; 0 when there is none. */
export function uidOf(db: Database, me: string, id: number) {
  if (id < FIRST_KEY) return id
  const sql = `SELECT answer ->> 'uid' AS uid FROM written WHERE userId = ? AND key = ?`
  return first<{ uid: number | null }>(db, sql, me, id)?.uid ?? 0
}

const read = (found: Found): MessageRow => JSON.parse(found.row)

function wanted(value: unknown): Wanted {
  const { from, time, after, offset, types, withUser, keyword, ...rest } = Object(value)
  return {
    count: count(rest.count),
    from: whole(from),
    time: time === undefined ? undefined : whole(time),
    after: !!after,
    offset: whole(offset),
    types: listOf(whole)(types ?? []),
    withUser: text(withUser),
    keyword: text(keyword),
  }
}
