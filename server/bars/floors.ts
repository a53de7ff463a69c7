/*
 * Keeps the floors under a topic and the replies to each floor, and serves reading, writing,
 * liking and deleting them. Writing goes through `addFloor` and `addReply`, which check blocks and
 * content before anything is inserted and return the new entry in the form a reader gets. Reading
 * leaves out whatever was written by people the reader has blocked, also in the counts. Deleting a
 * floor takes its likes and replies along.
 */
import type { Database } from 'libsql'
import type { Floor, FloorReply, Page } from '../../src/api'
import { authorOf } from '../accounts/author'
import { Refusal, ok } from '../base/answers'
import { text, upTo, whole } from '../base/checks'
import { transaction } from '../base/database'
import { input } from '../base/input'
import { page, paging } from '../base/paging'
import { allIds, first, run } from '../base/sql'
import { requireUnblocked } from '../blocks'
import type { Feature } from '../context'
import { blockedIds } from '../im/rights'
import { forgetLikes, likesOf, toggleLike } from '../likes'
import { reachesOthers } from '../reachesOthers'
import { isIn, once } from '../repeats'
import { findTopic } from './findTopic'

interface FloorRow {
  id: number
  topicId: number
  authorId: string
  content: string
  time: number
}

/**
 * `toId` is "" when the reply is to the floor itself; `replyShown` turns that into null.
 */
interface ReplyRow extends FloorRow {
  floorId: number
  toId: string
}

/** So many replies come with each floor. */
const WITH_FLOOR = { pageNo: 1, pageSize: 5 }

const words = upTo(500)

/** For each of the reader's chips an order in which no two floors stand alike. */
const orders: Record<number, string> = {
  0: 'id',
  1: 'id DESC',
  2: `(SELECT count(*) FROM liked WHERE kind = 'floor' AND id = CAST(floor.id AS TEXT)) DESC,
    (SELECT count(*) FROM floorReply WHERE floorId = floor.id) DESC, id`,
  3: 'id',
}

/** Answers to topics, and replies to those. */
export const floors: Feature = {
  name: 'barFloors',
  tables: [
    `CREATE TABLE floor (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      topicId INTEGER NOT NULL,
      authorId TEXT NOT NULL,
      content TEXT NOT NULL,
      time INTEGER NOT NULL
    );
    CREATE INDEX floorOfTopic ON floor(topicId);
    CREATE TABLE floorReply (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      floorId INTEGER NOT NULL,
      authorId TEXT NOT NULL,
      toId TEXT NOT NULL,
      content TEXT NOT NULL,
      time INTEGER NOT NULL
    );
    CREATE INDEX replyToFloor ON floorReply(floorId)`,
  ],

  serve(app, { db }) {
    app.get('/bbs/floor/page', (request) => {
      const { topicId, order, ...asked } = input(request, { topicId: whole, order: whole, ...paging })
      // Order 3 shows only what the topic's author wrote. For the others null makes `ifnull`
      // compare the column with itself, which lets every author through. Only order 3 looks up the
      // topic, so only it answers 404 for a missing one.
      const author = order === 3 ? findTopic(db, topicId).authorId : null
      const { result, total } = page<FloorRow>(
        db,
        asked,
        `SELECT * FROM floor WHERE topicId = ? AND authorId = ifnull(?, authorId)
         AND authorId NOT IN (SELECT value FROM json_each(?)) ORDER BY ${orders[order] ?? orders[0]}`,
        topicId,
        author,
        blocked(db, request.me),
      )
      return ok({ result: result.map((row) => floorShown(db, request.me, row)), total })
    })

    app.post('/bbs/floor/publish', reachesOthers, (request) => {
      const { topicId, content } = input(request, {
        topicId: whole,
        content: words,
      })
      // `once` keeps a request sent again with the same `requestId` from adding a second floor.
      return ok(once(db, request, () => addFloor(db, request.me, topicId, content), isIn(db, 'floor')))
    })

    app.post('/bbs/floor/del', (request) => {
      // The author comes from the stored row, never from the request. The topic's author cannot
      // delete other people's floors here.
      const { id, authorId } = findFloor(db, input(request, { floorId: whole }).floorId)
      if (authorId !== request.me) throw new Refusal(403, '只能删除自己的评论')
      // Likes, replies and floor go together or not at all.
      transaction(db, () => forgetFloor(db, id))
      return ok()
    })

    app.post('/bbs/floor/like', (request) => {
      const { floorId } = input(request, { floorId: whole })
      // Looked up first, so nobody can like a floor that is gone; it also tells whose floor it is.
      const { id, authorId } = findFloor(db, floorId)
      // Likes keep the id as text, which is why the order by likes casts `floor.id`.
      return ok(once(db, request, () => toggleLike(db, request.me, 'floor', String(id), authorId)))
    })

    app.get('/bbs/comment/page', (request) => {
      const { floorId, ...asked } = input(request, { floorId: whole, ...paging })
      return ok(replies(db, request.me, floorId, asked))
    })

    app.post('/bbs/comment/publish', reachesOthers, (request) => {
      const sent = input(request, {
        floorId: whole,
        toUserId: text,
        content: words,
      })
      return ok(once(db, request, () => addReply(db, request.me, sent)))
    })
  },
}

/**
 * A list of any length fits into one bound parameter this way, and `json_each` unfolds it in the
 * query. An empty list becomes [] and excludes nobody.
 */
const blocked = (db: Database, me: string) => JSON.stringify(blockedIds(db, me))

function findFloor(db: Database, id: number): FloorRow {
  const row = first<FloorRow>(db, 'SELECT * FROM floor WHERE id = ?', id)
  if (!row) throw new Refusal(404, '这条评论已不存在')
  return row
}

/**
 * Returns the trimmed text, so "  好 " is stored as 好 and blanks alone are refused.
 */
function said(content: string) {
  if (!content.trim()) throw new Refusal(400, '请输入评论内容')
  return content.trim()
}

export function addFloor(
  db: Database,
  me: string,
  topicId: number,
  content: string,
  time = Date.now(),
): Floor {
  // `findTopic` also refuses a floor under a topic that no longer exists.
  requireUnblocked(db, me, findTopic(db, topicId).authorId)
  const sql = 'INSERT INTO floor (topicId, authorId, content, time) VALUES (?, ?, ?, ?) RETURNING *'
  // `said` runs while the arguments are gathered, so empty content throws before the insert.
  return floorShown(db, me, first<FloorRow>(db, sql, topicId, me, said(content), time)!)
}

interface NewReply {
  floorId: number
  /** "" for the floor itself */
  toUserId: string
  content: string
}

/** One speaks to somebody who has spoken there. */
export function addReply(db: Database, me: string, sent: NewReply, time = Date.now()): FloorReply {
  const { id, topicId, authorId } = findFloor(db, sent.floorId)
  // ?1 and ?2 are numbered because each is used twice: the floor's own author counts as a speaker,
  // and so does anyone who has replied to it.
  const speakers = `SELECT 1 FROM floor WHERE id = ?1 AND authorId = ?2
    UNION SELECT 1 FROM floorReply WHERE floorId = ?1 AND authorId = ?2`
  // "" skips the check, as the reply then addresses nobody in particular.
  if (sent.toUserId && !first(db, speakers, id, sent.toUserId)) throw new Refusal(400, '请求的内容有误')
  // All three may be different people: the topic's author, the floor's author and the one
  // addressed.
  requireUnblocked(db, me, findTopic(db, topicId).authorId, authorId, sent.toUserId)
  const sql = `INSERT INTO floorReply (floorId, authorId, toId, content, time) VALUES (?, ?, ?, ?, ?) RETURNING *`
  return replyShown(db, first<ReplyRow>(db, sql, id, me, sent.toUserId, said(sent.content), time)!)
}

/**
 * Opens no transaction itself; a caller who needs all or nothing has to provide one around it.
 */
export function forgetFloors(db: Database, topicId: number) {
  for (const id of allIds(db, 'SELECT id FROM floor WHERE topicId = ?', topicId)) forgetFloor(db, Number(id))
}

function forgetFloor(db: Database, id: number) {
  forgetLikes(db, 'floor', String(id))
  run(db, 'DELETE FROM floorReply WHERE floorId = ?', id)
  run(db, 'DELETE FROM floor WHERE id = ?', id)
}

function floorShown(db: Database, me: string, row: FloorRow): Floor {
  const { on, count } = likesOf(db, me, 'floor', String(row.id))
  // The first five replies come along, while `total` counts all that this reader may see. With 8
  // replies, 2 of them by someone blocked, `commentNum` is 6 and `comments` holds 5.
  const { result, total } = replies(db, me, row.id, WITH_FLOOR)
  return {
    id: String(row.id),
    simpleUserInfo: authorOf(db, row.authorId),
    content: row.content,
    createdAt: new Date(row.time).toISOString(),
    isLiked: on,
    likeNum: count,
    commentNum: total,
    comments: { result, ...WITH_FLOOR },
  }
}

/** The newest first. */
function replies(
  db: Database,
  me: string,
  floorId: number,
  asked: { pageNo: number; pageSize: number },
): Page<FloorReply> {
  // Ids grow with each insert, so ordering by them settles the order also between replies of the
  // same millisecond.
  const sql = `SELECT * FROM floorReply WHERE floorId = ? AND authorId NOT IN (SELECT value FROM json_each(?))
    ORDER BY id DESC`
  const { result, total } = page<ReplyRow>(db, asked, sql, floorId, blocked(db, me))
  return { result: result.map((row) => replyShown(db, row)), total }
}

const replyShown = (db: Database, row: ReplyRow): FloorReply => ({
  id: String(row.id),
  simpleUserInfo: authorOf(db, row.authorId),
  toUser: row.toId ? authorOf(db, row.toId) : null,
  content: row.content,
  createdAt: new Date(row.time).toISOString(),
})
