import type { Database } from 'libsql'
import { complaintReasons } from '../src/base/complaintReasons'
import { ok } from './base/answers'
import { upTo, whole } from './base/checks'
import { input } from './base/input'
import { open } from './base/signedIn'
import { all, first } from './base/sql'
import type { Feature } from './context'
import { timeText } from './base/timeText'
import { addFeedbackReply, OPERATORS, repliesTo, shown } from './feedback'

/** Whoever runs the app would look at more; at the desk beside a phone this is plenty. */
const NEWEST = 50

/**
 * The desk of the people behind the app, for the panel beside a phone: what users tell them, the newest first. Nobody
 * signs in there, so other websites are kept out, as from all that a phone shows.
 */
export const operators: Feature = {
  name: 'operators',
  serve(app, { db }) {
    app.get('/phone/feedback', open, () => {
      const sql = `SELECT feedback.*, displayName FROM feedback JOIN user ON user.id = userId
        ORDER BY feedback.id DESC LIMIT ${NEWEST}`
      const rows = all<Parameters<typeof shown>[0] & { displayName: string }>(db, sql)
      return ok(rows.map((row) => ({ ...shown(row), by: row.displayName, replies: repliesTo(db, row.id) })))
    })

    app.post('/phone/feedback', open, (request) => {
      const said = input(request, { feedbackId: whole, content: upTo(500) })
      addFeedbackReply(db, OPERATORS, { ...said, url: [] })
      return ok()
    })

    app.get('/phone/complaints', open, () => {
      const sql = `SELECT complaint.*, reporter.displayName AS reporter, author.displayName AS author
        FROM complaint LEFT JOIN user AS reporter ON reporter.id = reporterId
        LEFT JOIN user AS author ON author.id = authorId ORDER BY complaint.id DESC LIMIT ${NEWEST}`
      return ok(all<ComplaintRow>(db, sql).map((row) => complaintShown(db, row)))
    })
  },
}

const postOf = (table: string, words = 'content') =>
  `SELECT iif(${words} = '', '[图片]', substr(${words}, 1, 60)) AS about FROM ${table} WHERE id = ?`

/** What tells the operators, beside its author, what a complaint is about, by the kind of its subject. */
const subjects = new Map([
  ['user', 'SELECT displayName AS about FROM user WHERE id = ?'],
  ['group', 'SELECT name AS about FROM grp WHERE target = ?'],
  ['message', 'SELECT substr(text, 1, 60) AS about FROM message WHERE uid = CAST(? AS INTEGER)'],
  ['comment', postOf('review')],
  ['moment', postOf('moment')],
  ['topic', postOf('topic', 'title')],
  ['bar', 'SELECT name AS about FROM bar WHERE id = ?'],
  ['card', `SELECT written ->> 'name' AS about FROM card WHERE id = ?`],
])

interface ComplaintRow {
  id: number
  type: string
  subject: string
  reporter: string | null
  author: string | null
  reason: number
  subType: number
  content: string
  pictures: string
  time: number
}

function complaintShown(db: Database, row: ComplaintRow) {
  const sql = subjects.get(row.type)
  const words = sql && first<{ about: string }>(db, sql, row.subject)?.about
  const reason = complaintReasons.find(({ id }) => id === row.reason)
  const subType = reason?.subTypes.find(({ id }) => id === row.subType)
  return {
    id: row.id,
    type: row.type,
    // Of what is gone, only its author or the number is left.
    about: [row.author, words].filter(Boolean).join('：') || row.subject,
    by: row.reporter ?? '已注销用户',
    reason: [reason?.title, subType?.title].filter(Boolean).join(' · '),
    content: row.content,
    url: JSON.parse(row.pictures) as string[],
    createTime: timeText(row.time),
  }
}
