/*
 * Takes complaints and stores them for the operators. The route reads the fields, once keeps a
 * repeated request from being stored twice, addComplaint checks the content and keepComplaint
 * looks up the author and writes the row. keepComplaint can also be called from elsewhere and
 * checks nothing itself, so its callers must bring a known reason and a fitting subType.
 */
import type { Database } from 'libsql'
import type { Complaint } from '../src/api'
import { complaintReasons } from '../src/base/complaintReasons'
import { Refusal, ok } from './base/answers'
import { listOf, upTo, whole } from './base/checks'
import { input } from './base/input'
import { ownPicture } from './base/ownPicture'
import { first, run } from './base/sql'
import type { Feature } from './context'
import { reachesOthers } from './reachesOthers'
import { once } from './repeats'

/** What users hold against people, groups, messages and posts. Only the operators read it. */
export const complaints: Feature = {
  name: 'complaints',
  tables: [
    `CREATE TABLE complaint (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      reporterId TEXT NOT NULL,
      type TEXT NOT NULL,
      subject TEXT NOT NULL,
      reason INTEGER NOT NULL,
      subType INTEGER NOT NULL,
      content TEXT NOT NULL,
      pictures TEXT NOT NULL,
      time INTEGER NOT NULL
    )`,
    `ALTER TABLE complaint ADD COLUMN authorId TEXT NOT NULL DEFAULT ''`,
  ],

  serve(app, { db }) {
    app.post('/complaint', reachesOthers, (request) => {
      const complaint = input(request, {
        type: upTo(20),
        id: upTo(100),
        authorId: upTo(100),
        reason: whole,
        subType: whole,
        content: upTo(2000),
        url: listOf(ownPicture),
      })
      once(db, request, () => addComplaint(db, request.me, complaint))
      return ok()
    })
  },

  /** What was said stays with the operators, but not by whom. */
  forget(db, userId) {
    // The column is NOT NULL, so an empty string stands for nobody.
    run(db, "UPDATE complaint SET reporterId = '' WHERE reporterId = ?", userId)
  },
}

function addComplaint(db: Database, me: string, complaint: Complaint, time = Date.now()) {
  const { type, id, subType, url } = complaint
  const reason = complaintReasons.find((one) => one.id === complaint.reason)
  // A reason that has kinds needs one of them. A reason without kinds takes whatever subType was
  // sent.
  const isKnown = reason && (reason.subTypes.some((one) => one.id === subType) || !reason.subTypes.length)
  if (!type || !id) throw new Refusal(400, '没有说明投诉的对象')
  if (!isKnown) throw new Refusal(400, '请选择投诉原因')
  if (url.length > 9) throw new Refusal(400, '最多上传 9 张图片')
  // For a reason without kinds the subType sent means nothing and is kept as 0, so that such rows
  // are alike.
  const kept = { ...complaint, reason: reason.id, subType: reason.subTypes.length ? subType : 0 }
  keepComplaint(db, me, kept, time)
}

/** Who has written what a complaint is about. Reviews without a name stay so. */
const authors = new Map([
  ['message', 'SELECT sender AS id FROM message WHERE uid = CAST(? AS INTEGER)'],
  ['comment', "SELECT iif(anonymous, '', authorId) AS id FROM review WHERE id = ?"],
  ['moment', 'SELECT authorId AS id FROM moment WHERE id = ?'],
  ['topic', 'SELECT authorId AS id FROM topic WHERE id = ?'],
  ['card', 'SELECT userId AS id FROM card WHERE id = ?'],
])

/** For the operators. The author is kept as well: what they have written may be gone, now or before it is read. */
export function keepComplaint(db: Database, me: string, complaint: Complaint, time = Date.now()) {
  const { type, id, reason, subType, content, url, authorId = '' } = complaint
  const sql = authors.get(type)
  // A type without a query, such as 'user', has no author to find. Neither has a post that is
  // already gone.
  const author = sql ? first<{ id: string }>(db, sql, id) : undefined
  // The author found in the tables goes before the one sent, which only fills in when no row was
  // found. An anonymous review gives an empty id, and ?? lets that stand where || would put the
  // sent name in its place.
  run(
    db,
    `INSERT INTO complaint (reporterId, type, subject, reason, subType, content, pictures, time, authorId)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
    me,
    type,
    id,
    reason,
    subType,
    content.trim(),
    JSON.stringify(url.filter(Boolean)),
    time,
    author?.id ?? authorId,
  )
}
