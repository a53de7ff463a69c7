import { complaintReasons } from '../src/base/complaintReasons'
import { ok } from './base/answers'
import { upTo, whole } from './base/checks'
import { input } from './base/input'
import { open } from './base/signedIn'
import { all } from './base/sql'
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
      const sql = `SELECT complaint.*, reporter.displayName AS reporter,
          coalesce(person.displayName, grp.name, message.payload ->> 'searchableContent', subject) AS about
        FROM complaint LEFT JOIN user AS reporter ON reporter.id = reporterId
        LEFT JOIN user AS person ON complaint.type = 'user' AND person.id = subject
        LEFT JOIN grp ON complaint.type = 'group' AND grp.target = subject
        LEFT JOIN message ON complaint.type = 'message' AND message.uid = CAST(subject AS INTEGER)
        ORDER BY complaint.id DESC LIMIT ${NEWEST}`
      return ok(all<ComplaintRow>(db, sql).map(complaintShown))
    })
  },
}

interface ComplaintRow {
  id: number
  type: string
  about: string
  reporter: string | null
  reason: number
  subType: number
  content: string
  pictures: string
  time: number
}

function complaintShown(row: ComplaintRow) {
  const reason = complaintReasons.find(({ id }) => id === row.reason)
  const subType = reason?.subTypes.find(({ id }) => id === row.subType)
  return {
    id: row.id,
    type: row.type,
    about: row.about,
    by: row.reporter ?? '已注销用户',
    reason: [reason?.title, subType?.title].filter(Boolean).join(' · '),
    content: row.content,
    url: JSON.parse(row.pictures) as string[],
    createTime: timeText(row.time),
  }
}
