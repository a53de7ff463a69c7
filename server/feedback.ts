/*
 * Keeps users' feedback and the replies to it in two tables, and lets each user reach their own.
 * The routes check the fields and whose feedback it is, then hand over to the exported functions,
 * which do the writing and can also be called for the operators' side. Both sides' replies share
 * one table and are told apart by the user id stored with them. A user may reply only when the
 * latest reply came from the operators.
 */
import type { Database } from 'libsql'
import type { Feedback, FeedbackReply } from '../src/api'
import { Refusal, ok } from './base/answers'
import { listOf, upTo, whole } from './base/checks'
import { input } from './base/input'
import { ownPicture } from './base/ownPicture'
import { page, paging } from './base/paging'
import { all, first, run } from './base/sql'
import { timeText } from './base/timeText'
import type { Feature } from './context'
import { reachesOthers } from './reachesOthers'
import { once } from './repeats'

/** Who answers in the name of the app. */
export const OPERATORS = 'admin'

/** A title, a line break and the details of the help form, which says more than the others. */
const MOST = 30 + 1 + 2000
const words = upTo(500)

/**
 * Serves for both tables, which have these columns in common.
 */
interface Row {
  id: number
  userId: string
  content: string
  /** a list as JSON */
  url: string
  /**
   * Milliseconds since 1970, as Date.now() gives them.
   */
  time: number
}

/** What users tell the operators, and the talk about it. Nobody else reads it. */
export const feedback: Feature = {
  name: 'feedback',
  tables: [
    `CREATE TABLE feedback (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      userId TEXT NOT NULL,
      content TEXT NOT NULL,
      url TEXT NOT NULL,
      version TEXT NOT NULL,
      time INTEGER NOT NULL
    );
    CREATE INDEX feedbackOfUser ON feedback(userId);
    CREATE TABLE feedbackReply (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      feedbackId INTEGER NOT NULL REFERENCES feedback(id),
      userId TEXT NOT NULL,
      content TEXT NOT NULL,
      url TEXT NOT NULL,
      time INTEGER NOT NULL
    );
    CREATE INDEX replyOfFeedback ON feedbackReply(feedbackId)`,
  ],

  serve(app, { db }) {
    app.post('/feedback', reachesOthers, (request) => {
      const said = input(request, {
        content: upTo(MOST),
        url: listOf(ownPicture),
        version: upTo(20),
      })
      once(db, request, () => addFeedback(db, request.me, said))
      return ok()
    })

    app.get('/feedback/list', (request) => {
      const { result, total } = page<Row & { replyCount: number }>(
        db,
        input(request, paging),
        `SELECT *, (SELECT count(*) FROM feedbackReply WHERE feedbackId = feedback.id) AS replyCount
         FROM feedback WHERE userId = ? ORDER BY id`,
        request.me,
      )
      return ok({ result: result.map((row) => ({ ...shown(row), replyCount: row.replyCount })), total })
    })

    app.get('/feedback/reply/list', (request) => {
      const { feedbackId, ...asked } = input(request, { feedbackId: whole, ...paging })
      // Must come before the replies are read, as the query below asks for the feedback's id alone
      // and not for its owner.
      requireOwn(db, request.me, feedbackId)
      const sql = 'SELECT * FROM feedbackReply WHERE feedbackId = ? ORDER BY id'
      return ok(page<Row>(db, asked, sql, feedbackId).result.map(replyShown))
    })

    app.post('/feedback/reply/save', (request) => {
      const said = input(request, {
        feedbackId: whole,
        content: words,
        url: listOf(ownPicture),
      })
      requireOwn(db, request.me, said.feedbackId)
      once(db, request, () => {
        // The turn is checked inside `once`. Outside it, a request sent again after it succeeded
        // would find the user's own reply as the last one and be refused.
        const last = repliesTo(db, said.feedbackId).at(-1)
        // With no replies at all `last` is undefined, so this also refuses a user who adds to a
        // feedback nobody has answered.
        if (!last?.isAdmin) throw new Refusal(400, '请等待开发者回复后再继续留言')
        addFeedbackReply(db, request.me, said)
      })
      return ok()
    })
  },

  forget(db, userId) {
    // The replies go first, because they are found through the feedback rows that the next
    // statement deletes. The operators' replies to this user go with them.
    run(
      db,
      'DELETE FROM feedbackReply WHERE feedbackId IN (SELECT id FROM feedback WHERE userId = ?)',
      userId,
    )
    run(db, 'DELETE FROM feedback WHERE userId = ?', userId)
  },
}

/** To others than its author there is no feedback. */
function requireOwn(db: Database, me: string, id: number) {
  // An unknown id has no author, and undefined differs from every user, so it ends in the same
  // 404.
  if (authorOf(db, id) !== me) throw new Refusal(404, '没有找到这条反馈')
}

const authorOf = (db: Database, id: number) =>
  first<Row>(db, 'SELECT userId FROM feedback WHERE id = ?', id)?.userId

interface NewFeedback {
  content: string
  url: string[]
  version?: string
}

/**
 * Answers the new feedback's id. A missing version is stored as an empty text, since the column
 * takes no NULL.
 */
export function addFeedback(db: Database, me: string, said: NewFeedback, time = Date.now()) {
  const { content, url } = checked(said, '请输入反馈内容或上传截图')
  const sql = 'INSERT INTO feedback (userId, content, url, version, time) VALUES (?, ?, ?, ?, ?) RETURNING id'
  return first<{ id: number }>(db, sql, me, content, url, said.version ?? '', time)!.id
}

/**
 * Doesn't look at whose turn it is or whether `by` owns the feedback: the user's route does that
 * first. Passing OPERATORS as `by` is what makes a reply count as the operators'.
 */
export function addFeedbackReply(
  db: Database,
  by: string,
  said: { feedbackId: number; content: string; url: string[] },
  time = Date.now(),
) {
  const { content, url } = checked(said, '请输入回复内容或上传图片')
  if (!authorOf(db, said.feedbackId)) throw new Refusal(404, '没有找到这条反馈')
  const sql = 'INSERT INTO feedbackReply (feedbackId, userId, content, url, time) VALUES (?, ?, ?, ?, ?)'
  run(db, sql, said.feedbackId, by, content, url, time)
}

/**
 * Trims the words and drops empty addresses before judging, so ' ' without pictures is refused
 * with the message in `nothing`, while one picture without words will do. Nine pictures pass and a
 * tenth is refused. The addresses come back as JSON text, ready for the column.
 */
function checked(said: { content: string; url: string[] }, nothing: string) {
  const [content, url] = [said.content.trim(), said.url.filter(Boolean)]
  if (!content && !url.length) throw new Refusal(400, nothing)
  if (url.length > 9) throw new Refusal(400, '最多上传 9 张图片')
  return { content, url: JSON.stringify(url) }
}

/**
 * Oldest first and without paging, so the last element is the latest reply; the check of turns
 * depends on that order.
 */
export const repliesTo = (db: Database, feedbackId: number): FeedbackReply[] =>
  all<Row>(db, 'SELECT * FROM feedbackReply WHERE feedbackId = ? ORDER BY id', feedbackId).map(replyShown)

/**
 * Leaves out the number of replies, which isn't a column: the list's query counts them and its
 * route adds them.
 */
export const shown = ({ id, content, url, time }: Row): Omit<Feedback, 'replyCount'> => ({
  id: String(id),
  content,
  url: JSON.parse(url),
  createTime: timeText(time),
})

/**
 * Nothing in the row marks an operator except the user id.
 */
const replyShown = (row: Row): FeedbackReply => ({
  ...shown(row),
  userId: row.userId,
  isAdmin: row.userId === OPERATORS,
})
