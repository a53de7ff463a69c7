/*
 * Keeps a list of likes and comments for each post's author and hands it to the phone on request.
 * Posts and comments write and remove rows as things happen; the route first stores how far the
 * phone has read, then answers with what lies beyond. That mark lives on the server, so a new
 * phone that sends 0 doesn't get read notices again.
 */
import type { Database } from 'libsql'
import type { MomentNotice } from '../../src/api'
import { authorOf } from '../accounts/author'
import { ok } from '../base/answers'
import { whole } from '../base/checks'
import { input } from '../base/input'
import { all, run } from '../base/sql'
import type { Feature } from '../context'
import { blockedIds } from '../im/rights'
import type { MomentRow } from './reading'

interface NoticeRow {
  id: number
  momentId: number
  fromId: string
  /** 0: it is a like */
  commentId: number
  /**
   * null for a like, and shown as an empty text.
   */
  comment: string | null
  content: string
  time: number
}

/**
 * What others did with one's posts. A phone names the newest that its user has read, and gets what came later, unless
 * it has that already.
 */
export const momentNotices: Feature = {
  name: 'momentNotices',
  tables: [
    `CREATE TABLE momentNotice (
      id INTEGER PRIMARY KEY,
      ownerId TEXT NOT NULL,
      momentId INTEGER NOT NULL,
      fromId TEXT NOT NULL,
      commentId INTEGER NOT NULL,
      time INTEGER NOT NULL
    );
    CREATE INDEX momentNoticeOfOwner ON momentNotice(ownerId);
    CREATE INDEX momentNoticeOfMoment ON momentNotice(momentId);
    CREATE TABLE momentNoticeRead (userId TEXT PRIMARY KEY, after INTEGER NOT NULL) WITHOUT ROWID`,
  ],

  serve(app, { db }) {
    app.get('/user/info/notice', (request) => {
      const { after, count, newest } = input(request, { after: whole, count: whole, newest: whole })
      // The mark must be written before the query: it gives a new user a row to compare with,
      // without which id > NULL would find nothing. max keeps it from going back, so with 500
      // stored a phone that sends 0 still leaves 500.
      run(
        db,
        `INSERT INTO momentNoticeRead VALUES (?, ?) ON CONFLICT DO UPDATE SET after = max(after, excluded.after)`,
        request.me,
        after,
      )
      // The inner join drops notices of posts that are gone; the left join keeps likes, whose
      // commentId 0 matches no comment.
      const rows = all<NoticeRow>(
        db,
        `SELECT notice.*, moment.content, momentComment.content AS comment
         FROM momentNotice AS notice JOIN moment ON moment.id = notice.momentId
         LEFT JOIN momentComment ON momentComment.id = commentId
         WHERE ownerId = ?1 AND notice.id > (SELECT after FROM momentNoticeRead WHERE userId = ?1)
         AND fromId NOT IN (SELECT value FROM json_each(?2)) ORDER BY notice.id`,
        request.me,
        JSON.stringify(blockedIds(db, request.me)),
      )
      // Both have to fit: when an older notice was taken back, the newest id is the same but the
      // count isn't.
      if (rows.length === count && rows.at(-1)?.id === newest) return ok('unchanged')
      return ok(rows.map((row) => noticeShown(db, row)))
    })
  },

  forget(db, userId) {
    run(db, 'DELETE FROM momentNotice WHERE ownerId = ?1 OR fromId = ?1', userId)
    run(db, 'DELETE FROM momentNoticeRead WHERE userId = ?', userId)
  },
}

function noticeShown(db: Database, row: NoticeRow): MomentNotice {
  return {
    id: row.id,
    momentId: row.momentId,
    type: row.commentId ? 'comment' : 'like',
    fromUserId: row.fromId,
    fromUserInfo: authorOf(db, row.fromId),
    commentContent: row.comment ?? '',
    momentInfo: { content: row.content },
    createTime: new Date(row.time).toISOString(),
  }
}

/** Tells the author; nobody is told what they did themselves. `commentId` 0: it is a like. */
export function notice(
  db: Database,
  { id, authorId }: MomentRow,
  fromId: string,
  commentId: number,
  time: number,
) {
  if (fromId === authorId) return
  // Phones remember the numbers, so they also grow over a data file that begins anew.
  const sql = `INSERT INTO momentNotice (id, ownerId, momentId, fromId, commentId, time)
    VALUES (max(?, (SELECT ifnull(max(id), 0) + 1 FROM momentNotice)), ?, ?, ?, ?, ?)`
  // Ids are clock times, raised where needed: if the highest is 1000 and the clock says 1000 or
  // less, the new one gets 1001. Growing ids are what lets a phone name one number as read.
  run(db, sql, Date.now(), authorId, id, fromId, commentId, time)
}

/** It didn't happen after all. */
export function takeBackNotice(db: Database, momentId: number, fromId: string, commentId: number) {
  // For a like, commentId 0 leaves the notices of the same person's comments alone.
  const sql = 'DELETE FROM momentNotice WHERE momentId = ? AND fromId = ? AND commentId = ?'
  run(db, sql, momentId, fromId, commentId)
}
