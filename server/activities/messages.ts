import type { Database } from 'libsql'
import type { ActivityMessage } from '../../src/api'
import { Refusal, ok } from '../base/answers'
import { upTo, whole } from '../base/checks'
import { input } from '../base/input'
import { page, paging } from '../base/paging'
import { first, run } from '../base/sql'
import { timeText } from '../base/timeText'
import { requireUnblocked } from '../blocks'
import type { Feature } from '../context'
import { blockedIds } from '../im/rights'
import { reachesOthers } from '../reachesOthers'
import { isIn, once } from '../repeats'
import { findActivity, personOf } from './reading'

interface Row {
  id: number
  userId: string
  content: string
  time: number
}

/** What people ask about an activity. */
export const activityMessages: Feature = {
  name: 'activityMessages',
  tables: [
    `CREATE TABLE activityMessage (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      activityId INTEGER NOT NULL,
      userId TEXT NOT NULL,
      content TEXT NOT NULL,
      time INTEGER NOT NULL
    );
    CREATE INDEX messageOfActivity ON activityMessage(activityId)`,
  ],

  serve(app, { db }) {
    app.post('/activity/message/send', reachesOthers, (request) => {
      const { activityId, content } = input(request, {
        activityId: whole,
        content: upTo(500),
      })
      return ok(
        once(db, request, () => say(db, request.me, activityId, content), isIn(db, 'activityMessage')),
      )
    })

    app.get('/activity/message/list', (request) => {
      const { activityId, ...asked } = input(request, { activityId: whole, ...paging })
      const sql = `SELECT * FROM activityMessage WHERE activityId = ?
        AND userId NOT IN (SELECT value FROM json_each(?)) ORDER BY id DESC`
      const { id } = findActivity(db, request.me, activityId)
      const { result, total } = page<Row>(db, asked, sql, id, JSON.stringify(blockedIds(db, request.me)))
      return ok({ result: result.map((row) => shown(db, row)), total })
    })

    app.delete('/activity/message/delete', (request) => {
      const { messageId } = input(request, { messageId: whole })
      const row = first<Row>(db, 'SELECT * FROM activityMessage WHERE id = ?', messageId)
      if (row && row.userId !== request.me) throw new Refusal(403, '不能删除别人的留言')
      run(db, 'DELETE FROM activityMessage WHERE id = ?', messageId)
      return ok()
    })
  },
}

export function say(db: Database, me: string, activityId: number, content: string, time = Date.now()) {
  if (!content.trim()) throw new Refusal(400, '请输入留言内容')
  const { id, ownerId } = findActivity(db, me, activityId)
  requireUnblocked(db, me, ownerId)
  const sql =
    'INSERT INTO activityMessage (activityId, userId, content, time) VALUES (?, ?, ?, ?) RETURNING *'
  return shown(db, first<Row>(db, sql, id, me, content, time)!)
}

const shown = (db: Database, { id, userId, content, time }: Row): ActivityMessage => ({
  id,
  content,
  createTime: timeText(time),
  user: personOf(db, userId),
})
