/*
 * Stores comments on posts and serves, adds and deletes them. Reading and writing need a post that
 * the asker may read, while deleting joins the post in to learn whose it is. Adding or deleting a
 * comment also adds or removes the notice to the post's author, in one transaction, so the two
 * tables stay in step.
 */
import type { Database } from 'libsql'
import type { MomentComment, Page } from '../../src/api'
import { authorOf } from '../accounts/author'
import { Refusal, ok } from '../base/answers'
import { text, upTo, whole } from '../base/checks'
import { transaction } from '../base/database'
import { input } from '../base/input'
import { page, paging } from '../base/paging'
import { first, run } from '../base/sql'
import { requireUnblocked } from '../blocks'
import type { Feature } from '../context'
import { blockedIds } from '../im/rights'
import { reachesOthers } from '../reachesOthers'
import { isIn, once } from '../repeats'
import { notice, takeBackNotice } from './notices'
import { findMoment } from './reading'

interface CommentRow {
  id: number
  momentId: number
  authorId: string
  toId: string
  content: string
  time: number
}

export const momentComments: Feature = {
  name: 'momentComments',
  tables: [
    `CREATE TABLE momentComment (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      momentId INTEGER NOT NULL,
      authorId TEXT NOT NULL,
      toId TEXT NOT NULL,
      content TEXT NOT NULL,
      time INTEGER NOT NULL
    );
    CREATE INDEX commentOfMoment ON momentComment(momentId)`,
  ],

  serve(app, { db }) {
    app.get('/moment/comment/page', (request) => {
      const { momentId, ...asked } = input(request, { momentId: whole, ...paging })
      return ok(commentsOf(db, request.me, findMoment(db, request.me, momentId).id, asked))
    })

    app.post('/moment/comment/publish', reachesOthers, (request) => {
      const sent = input(request, {
        momentId: whole,
        content: upTo(500),
        toUserId: text,
      })
      // A request sent again with the same requestId must not leave a second comment, so the
      // insert runs inside once.
      return ok(once(db, request, () => addMomentComment(db, request.me, sent), isIn(db, 'momentComment')))
    })

    app.post('/moment/comment/del', (request) => {
      const { commentId } = input(request, { commentId: whole })
      // The inner join brings the post's author along for the check below; a comment without a
      // post counts as gone.
      const sql = `SELECT momentComment.*, moment.authorId AS ownerId
        FROM momentComment JOIN moment ON moment.id = momentId WHERE momentComment.id = ?`
      const row = first<CommentRow & { ownerId: string }>(db, sql, commentId)
      if (!row) throw new Refusal(404, '评论已删除')
      if (![row.authorId, row.ownerId].includes(request.me)) throw new Refusal(403, '不能删除别人的评论')
      transaction(db, () => {
        run(db, 'DELETE FROM momentComment WHERE id = ?', commentId)
        // The notice was stored under the comment's writer, so it is looked up by that id even
        // when the post's author does the deleting.
        takeBackNotice(db, row.momentId, row.authorId, commentId)
      })
      return ok()
    })
  },
}

interface NewComment {
  momentId: number
  content: string
  /** "" for the post itself */
  toUserId: string
}

/** One answers somebody who has spoken there. */
export function addMomentComment(
  db: Database,
  me: string,
  { momentId, content, toUserId }: NewComment,
  time = Date.now(),
): MomentComment {
  const moment = findMoment(db, me, momentId)
  if (!content.trim()) throw new Refusal(400, '请输入评论内容')
  const spoken = 'SELECT 1 FROM momentComment WHERE momentId = ? AND authorId = ?'
  // An answer needs at least one comment by that person still on this post; once their last one is
  // deleted, answering them is refused. An empty toUserId skips this.
  if (toUserId && !first(db, spoken, momentId, toUserId)) throw new Refusal(400, '这条评论已不存在')
  requireUnblocked(db, me, moment.authorId, toUserId)
  return transaction(db, () => {
    const sql = `INSERT INTO momentComment (momentId, authorId, toId, content, time)
      VALUES (?, ?, ?, ?, ?) RETURNING *`
    // RETURNING gives the new id at once, which the notice needs to point to the comment.
    const row = first<CommentRow>(db, sql, momentId, me, toUserId, content.trim(), time)!
    notice(db, moment, me, row.id, time)
    return commentShown(db, row)
  })
}

/** As they came. */
export function commentsOf(
  db: Database,
  reader: string,
  momentId: number,
  asked: { pageNo: number; pageSize: number },
): Page<MomentComment> {
  const sql = `SELECT * FROM momentComment WHERE momentId = ?
    AND authorId NOT IN (SELECT value FROM json_each(?)) ORDER BY id`
  // The blocked ids go in as one JSON array, so the SQL stays the same however many there are.
  // Filtering in the query rather than afterwards keeps hidden comments from leaving gaps in a
  // page.
  const blocked = JSON.stringify(blockedIds(db, reader))
  const { result, total } = page<CommentRow>(db, asked, sql, momentId, blocked)
  return { result: result.map((row) => commentShown(db, row)), total }
}

const commentShown = (db: Database, row: CommentRow): MomentComment => ({
  id: row.id,
  momentId: row.momentId,
  content: row.content,
  createTime: new Date(row.time).toISOString(),
  sendUser: authorOf(db, row.authorId),
  toUser: row.toId ? authorOf(db, row.toId) : null,
})
