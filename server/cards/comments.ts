/*
 * Stores and serves the messages under a card and the answers to them, all in one table. Threads
 * are one level deep: a message has parentId 0, and an answer carries the id of its message even
 * when it answers another answer. Listing leaves out the people in blockedIds for the reader, and
 * shows messages newest first but answers oldest first. Publishing finds the card or comment,
 * checks blocks, inserts through `add` and returns the new row in the shape that listing uses.
 */
import type { Database } from 'libsql'
import type { CardComment, CardReply } from '../../src/api'
import { authorOf } from '../accounts/author'
import { Refusal, ok } from '../base/answers'
import { text, upTo, whole } from '../base/checks'
import { input } from '../base/input'
import { page, paging } from '../base/paging'
import { first, run } from '../base/sql'
import { requireUnblocked } from '../blocks'
import type { Feature } from '../context'
import { blockedIds } from '../im/rights'
import { reachesOthers } from '../reachesOthers'
import { isIn, once } from '../repeats'
import { findCard } from './reading'

interface Row {
  id: number
  cardId: string
  /** the message that it answers; 0 for a message */
  parentId: number
  userId: string
  /**
   * Whom an answer speaks to; empty for a message.
   */
  toId: string
  content: string
  time: number
}

/** So many answers come with each message. */
const WITH_MESSAGE = { pageNo: 1, pageSize: 3 }

/** What readers leave on a card, and who answers. */
export const cardComments: Feature = {
  name: 'cardComments',
  tables: [
    `CREATE TABLE cardComment (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      cardId TEXT NOT NULL,
      parentId INTEGER NOT NULL,
      userId TEXT NOT NULL,
      toId TEXT NOT NULL,
      content TEXT NOT NULL,
      time INTEGER NOT NULL
    );
    CREATE INDEX commentOfCard ON cardComment(cardId, parentId)`,
  ],

  serve(app, { db }) {
    app.get('/user/card/comment/page', (request) => {
      const { cardId, commentId, ...asked } = input(request, { cardId: text, commentId: whole, ...paging })
      // With a comment id this is the page of answers to that message, and the card id plays no
      // part. An id of 0 falls through to the card's messages.
      if (commentId) return ok(repliesTo(db, request.me, findComment(db, commentId), asked))
      // Filtering in the query rather than afterwards keeps a page full when blocked people have
      // written.
      const sql = `SELECT * FROM cardComment WHERE cardId = ? AND parentId = 0
        AND userId NOT IN (SELECT value FROM json_each(?)) ORDER BY id DESC`
      const blocked = JSON.stringify(blockedIds(db, request.me))
      // findCard is called for its refusal: a removed card answers 404 instead of an empty page.
      const { result, total } = page<Row>(db, asked, sql, findCard(db, cardId).id, blocked)
      return ok({ result: result.map((row) => commentShown(db, request.me, row)), total })
    })

    app.post('/user/card/comment/publish', reachesOthers, (request) => {
      const sent = input(request, { cardId: text, content: upTo(500) })
      return ok(once(db, request, () => addCardComment(db, request.me, sent), isIn(db, 'cardComment')))
    })

    app.post('/user/card/comment/reply/publish', reachesOthers, (request) => {
      const sent = input(request, {
        commentId: whole,
        toUserId: text,
        content: upTo(500),
      })
      return ok(once(db, request, () => addCardReply(db, request.me, sent), isIn(db, 'cardComment')))
    })

    app.post('/user/card/comment/remove', (request) => {
      const row = findComment(db, input(request, { id: whole }).id)
      // Two people may delete a comment: its writer and the owner of the card.
      if (![row.userId, findCard(db, row.cardId).userId].includes(request.me)) {
        throw new Refusal(403, '不能删除别人的留言')
      }
      // Deleting a message takes its answers along. Deleting an answer matches that row alone,
      // since no parentId ever points at an answer.
      run(db, 'DELETE FROM cardComment WHERE id = ?1 OR parentId = ?1', row.id)
      return ok()
    })
  },
}

function findComment(db: Database, id: number): Row {
  const row = first<Row>(db, 'SELECT * FROM cardComment WHERE id = ?', id)
  if (!row) throw new Refusal(404, '这条留言已删除')
  return row
}

export function addCardComment(
  db: Database,
  me: string,
  { cardId, content }: { cardId: string; content: string },
  time = Date.now(),
): CardComment {
  // Looking up the owner also refuses a card that does not exist, before anything is stored.
  requireUnblocked(db, me, findCard(db, cardId).userId)
  const row = add(db, { cardId, parentId: 0, userId: me, toId: '', content, time })
  return commentShown(db, me, row)
}

/** One answers the message, or somebody who has answered it. */
export function addCardReply(
  db: Database,
  me: string,
  { commentId, toUserId, content }: { commentId: number; toUserId: string; content: string },
  time = Date.now(),
): CardReply {
  const { id, cardId, parentId } = findComment(db, commentId)
  // Flattens the thread: if message 5 has answer 8, answering 8 gives `parentId` 5, so the new row
  // is again filed under 5.
  const thread = parentId || id
  const spoken = 'SELECT 1 FROM cardComment WHERE (id = ?1 OR parentId = ?1) AND userId = ?2'
  // The person addressed must still have a row in the thread, as its starter or as an answerer;
  // otherwise one could address anybody by id.
  if (!first(db, spoken, thread, toUserId)) throw new Refusal(400, '这条留言已删除')
  // Three people are checked: the owner of the card, the writer of the message and the one
  // addressed. They may coincide.
  requireUnblocked(db, me, findCard(db, cardId).userId, findComment(db, thread).userId, toUserId)
  return replyShown(db, add(db, { cardId, parentId: thread, userId: me, toId: toUserId, content, time }))
}

/**
 * Text that is blank after trimming is refused. RETURNING hands back the row with its new id, so
 * no second query is needed; a failed insert throws, which is why the row can be taken as present.
 */
function add(db: Database, { cardId, parentId, userId, toId, content, time }: Omit<Row, 'id'>) {
  if (!content.trim()) throw new Refusal(400, '请输入留言内容')
  const sql = `INSERT INTO cardComment (cardId, parentId, userId, toId, content, time)
    VALUES (?, ?, ?, ?, ?, ?) RETURNING *`
  return first<Row>(db, sql, cardId, parentId, userId, toId, content.trim(), time)!
}

/**
 * Serves both the full page of answers and the short preview under each message, so both hide the
 * same people.
 */
function repliesTo(db: Database, reader: string, { id }: Row, asked: { pageNo: number; pageSize: number }) {
  const sql = `SELECT * FROM cardComment WHERE parentId = ?
    AND userId NOT IN (SELECT value FROM json_each(?)) ORDER BY id`
  const { result, total } = page<Row>(db, asked, sql, id, JSON.stringify(blockedIds(db, reader)))
  return { result: result.map((row) => replyShown(db, row)), total }
}

/**
 * Runs a query of its own for the message. With five visible answers, three come along and
 * `replyCount` is 5, which tells the reader that more can be asked for.
 */
function commentShown(db: Database, reader: string, row: Row): CardComment {
  const { result: replies, total: replyCount } = repliesTo(db, reader, row, WITH_MESSAGE)
  return { ...said(db, row), replies, replyCount }
}

const replyShown = (db: Database, row: Row): CardReply => ({
  ...said(db, row),
  toUser: authorOf(db, row.toId),
})

/**
 * The part that messages and answers share; the stored milliseconds become an ISO time in UTC.
 */
const said = (db: Database, { id, content, time, userId }: Row) => ({
  id,
  content,
  createTime: new Date(time).toISOString(),
  user: authorOf(db, userId),
})
