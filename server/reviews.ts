/*
 * Stores and shows what users write about one another: reviews with stars and a verdict, and
 * replies below them, both in one table where `parentId` tells them apart. A request is checked
 * field by field by `input`, then runs inside `once`, so that a repeated one is not done twice,
 * and ends in `addReview`, `addReply` or `toggle`. Reading goes the other way, from a page of rows
 * through `reviewShown` or `replyShown`. The rule running through all of it is that an anonymous
 * author's id is replaced before it reaches a profile, a block check or an answer.
 */
import type { Database } from 'libsql'
import type { Reply, Review, Toggled, UserScore } from '../src/api'
import { authorOf } from './accounts/author'
import { getUser } from './accounts/users'
import { Refusal, ok } from './base/answers'
import { flag, listOf, text, upTo, whole } from './base/checks'
import { input } from './base/input'
import { ownPicture } from './base/ownPicture'
import { page, paging } from './base/paging'
import { first } from './base/sql'
import { timeText } from './base/timeText'
import { requireUnblocked } from './blocks'
import type { Feature } from './context'
import { likesOf, toggleLike } from './likes'
import { reachesOthers } from './reachesOthers'
import { once } from './repeats'

/** A review, or a reply to one: likes name both alike, so they share one row of ids. */
interface Row {
  id: number
  /** the review that a reply answers */
  parentId: number | null
  authorId: string
  /**
   * In a reply this is copied from the review, so it names the person reviewed, not the one who is
   * answered.
   */
  targetId: string
  content: string
  time: number
  /** the verdict */
  score: number
  /** a list as JSON */
  pictures: string
  /**
   * 0 or 1. A reply gets 1 only when the author of an anonymous review writes it below that
   * review.
   */
  anonymous: number
}

const words = upTo(2000)

/** What users write about one another. */
export const reviews: Feature = {
  name: 'reviews',
  tables: [
    `CREATE TABLE review (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      parentId INTEGER REFERENCES review(id),
      authorId TEXT NOT NULL,
      targetId TEXT NOT NULL,
      content TEXT NOT NULL,
      time INTEGER NOT NULL,
      score INTEGER NOT NULL DEFAULT 0,
      value1 INTEGER NOT NULL DEFAULT 0,
      value2 INTEGER NOT NULL DEFAULT 0,
      value3 INTEGER NOT NULL DEFAULT 0,
      pictures TEXT NOT NULL DEFAULT '[]',
      anonymous INTEGER NOT NULL DEFAULT 0
    );
    CREATE INDEX reviewOfTarget ON review(targetId, parentId);
    CREATE INDEX replyOfReview ON review(parentId)`,
  ],

  serve(app, { db }) {
    app.get('/user/comment/score', (request) =>
      ok(score(db, request.me, input(request, { userId: text }).userId)),
    )

    app.get('/user/comment/user/:userId', (request) => {
      // A missing `score` becomes null, and `ifnull(?2, score)` then compares each row with
      // itself, so all match. 0 is a verdict of its own and does filter.
      const asked = input(request, { userId: text, score: optional(whole), ...paging })
      const { result, total } = page<Row>(
        db,
        asked,
        `SELECT * FROM review WHERE targetId = ?1 AND parentId IS NULL AND score = ifnull(?2, score)
         ORDER BY id DESC`,
        asked.userId,
        asked.score,
      )
      return ok({ result: result.map((row) => reviewShown(db, request.me, row)), total })
    })

    app.get('/user/comment/sub', (request) => {
      const asked = input(request, { commentId: whole, ...paging })
      const sql = 'SELECT * FROM review WHERE parentId = ? ORDER BY id DESC'
      const { result, total } = page<Row>(db, asked, sql, asked.commentId)
      return ok({ result: result.map((row) => replyShown(db, request.me, row)), total })
    })

    app.post('/user/comment', reachesOthers, (request) => {
      // Only the form of each field is checked here. What depends on other fields or on the
      // database is left to `addReview`, which other callers can reach without this route.
      const sent = input(request, {
        targetId: text,
        content: words,
        value1: stars,
        value2: stars,
        value3: stars,
        baseScore: whole,
        anonymous: flag,
        url: listOf(ownPicture),
      })
      return ok(once(db, request, () => addReview(db, request.me, sent)))
    })

    app.post('/user/comment/sub', reachesOthers, (request) => {
      const sent = input(request, { parentId: whole, content: words })
      return ok(once(db, request, () => addReply(db, request.me, sent)))
    })

    app.post('/user/comment/like', (request) => {
      const { commentId } = input(request, { commentId: whole })
      // Toggling makes `once` necessary: a request sent again after a lost answer would otherwise
      // take the like back.
      return ok(once(db, request, () => toggle(db, request.me, commentId)))
    })
  },
}

/**
 * Also takes an empty text as missing, which is what `?score=` sends.
 */
const optional =
  <T>(check: (value: unknown) => T) =>
  (value: unknown) =>
    value === undefined || value === '' ? null : check(value)

/**
 * `whole` has to come first: it turns away 4.5, which the range alone would let through.
 */
function stars(value: unknown) {
  const count = whole(value)
  if (count < 1 || count > 5) throw new Refusal(400, '请为每一项评 1 到 5 颗星')
  return count
}

interface NewReview {
  targetId: string
  content: string
  value1: number
  value2: number
  value3: number
  baseScore: number
  anonymous: boolean
  url: string[]
}

/**
 * Writes nothing until every check has passed. An unknown and a closed account get the same
 * refusal. Callers may give a `time` of their own, but the newest review is found by id, so the
 * order of adding counts for the score.
 */
export function addReview(db: Database, me: string, sent: NewReview, time = Date.now()): { id: string } {
  const content = sent.content.trim()
  // Empty entries go before the pictures are counted, so they neither use up the 9 nor stand in
  // for a missing text.
  const pictures = sent.url.filter(Boolean)
  if (sent.targetId === me) throw new Refusal(400, '不能点评自己')
  const target = getUser(db, sent.targetId)
  if (!target || target.deleted) throw new Refusal(404, '该用户不存在或已注销')
  requireUnblocked(db, me, target.id)
  if (![-1, 0, 1].includes(sent.baseScore)) throw new Refusal(400, '请选择差评、中评或好评')
  if (pictures.length > 9) throw new Refusal(400, '最多上传 9 张图片')
  if (!content && !pictures.length) throw new Refusal(400, '请输入内容或选择图片')
  // `parentId` is left out and stays NULL, which is what makes the row a review.
  const { id } = add(db, {
    authorId: me,
    targetId: sent.targetId,
    content,
    time,
    score: sent.baseScore,
    value1: sent.value1,
    value2: sent.value2,
    value3: sent.value3,
    pictures: JSON.stringify(pictures),
    anonymous: Number(sent.anonymous),
  })
  return { id: String(id) }
}

export function addReply(
  db: Database,
  me: string,
  { parentId, content }: { parentId: number; content: string },
  time = Date.now(),
): Reply {
  const review = find(db, parentId)
  // A reply has a `parentId` and is refused like a missing review, which keeps replies one level
  // deep.
  if (!review || review.parentId) throw new Refusal(404, '这条点评已不存在')
  // A refusal would tell who wrote an anonymous one.
  requireUnblocked(db, me, review.targetId, review.anonymous ? '' : review.authorId)
  const said = content.trim()
  if (!said) throw new Refusal(400, '请输入评论内容')
  // The author of an anonymous review would give themselves away by answering below it under their
  // name. Anybody else is named there, the target too.
  const anonymous = review.anonymous && review.authorId === me ? 1 : 0
  const row = add(db, { parentId, authorId: me, targetId: review.targetId, content: said, time, anonymous })
  return replyShown(db, me, row)
}

/**
 * The keys become part of the SQL text, so they must be column names written in the code, never
 * taken from a request; the values are bound. `{ content, time }` gives `(content,time) VALUES
 * (?,?)`. `RETURNING *` brings back the id and the defaults, which `replyShown` needs.
 */
function add(db: Database, fields: Record<string, string | number>) {
  const names = Object.keys(fields)
  const sql = `INSERT INTO review (${names}) VALUES (${names.map(() => '?')}) RETURNING *`
  return first<Row>(db, sql, ...Object.values(fields))!
}

/**
 * Finds replies as well as reviews; a caller that wants only one kind has to look at `parentId`.
 */
const find = (db: Database, id: number) => first<Row>(db, 'SELECT * FROM review WHERE id = ?', id)

/** A like of something anonymous is nobody's: a growing number on a profile would tell whose. */
function toggle(db: Database, me: string, id: number): Toggled {
  const row = find(db, id)
  if (!row) throw new Refusal(404, '这条内容已不存在')
  return toggleLike(db, me, 'review', String(id), row.anonymous ? '' : row.authorId)
}

/**
 * The mean of all stars, of each author's newest named and newest anonymous review: if one took the place of the other,
 * the score would tell who wrote both.
 */
function score(db: Database, me: string, userId: string): UserScore {
  // Dividing by 3.0 keeps the fraction: 4, 5 and 4 stars give 4.33, where whole numbers would give
  // 4. Ids only grow, so `max(id)` is the newest of each group. Grouping by `anonymous` too gives
  // an author up to two votes.
  const sql = `SELECT round(avg((value1 + value2 + value3) / 3.0), 1) AS score, sum(authorId = ?1) AS mine
    FROM review WHERE id IN (SELECT max(id) FROM review WHERE targetId = ?2 AND parentId IS NULL GROUP BY authorId, anonymous)`
  // An aggregate without its own GROUP BY returns a row even when nobody was reviewed, with null
  // in both columns, hence the `!` here and the fallbacks below.
  const found = first<{ score: number | null; mine: number | null }>(db, sql, me, userId)!
  return { score: found.score ?? 0, hasComment: !!found.mine }
}

/**
 * The id is withheld from everybody, the author included, so nobody sees their own anonymous
 * review under their name.
 */
const author = (db: Database, { anonymous, authorId }: Row) => authorOf(db, anonymous ? '' : authorId)

/**
 * `me` decides only `hasLike`. The id is passed to `likesOf` as text, just as `toggle` stores it;
 * the two must stay alike or likes are not found. Likes and replies are looked up anew for each
 * row of a page.
 */
function reviewShown(db: Database, me: string, row: Row): Review {
  const { on, count } = likesOf(db, me, 'review', String(row.id))
  const replies = first<{ count: number }>(
    db,
    'SELECT count(*) AS count FROM review WHERE parentId = ?',
    row.id,
  )!
  return {
    id: String(row.id),
    user: author(db, row),
    content: row.content,
    url: JSON.parse(row.pictures),
    createTime: timeText(row.time),
    score: row.score,
    likeNum: count,
    hasLike: on,
    subCommentNum: replies.count,
  }
}

/**
 * The same like is called `isLiked` here and `hasLike` in a review: the two answer types differ,
 * so the functions cannot simply share their result.
 */
function replyShown(db: Database, me: string, row: Row): Reply {
  const { on, count } = likesOf(db, me, 'review', String(row.id))
  return {
    id: String(row.id),
    user: author(db, row),
    content: row.content,
    createTime: timeText(row.time),
    likeNum: count,
    isLiked: on,
  }
}
