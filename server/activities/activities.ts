import type { Database } from 'libsql'
import { Refusal, ok } from '../base/answers'
import { type Check, flag, text, upTo, whole } from '../base/checks'
import { transaction } from '../base/database'
import { input } from '../base/input'
import { page, paging } from '../base/paging'
import { all, first, run } from '../base/sql'
import type { Feature } from '../context'
import { categories } from '../groups'
import { placeAsked, placeOf } from '../places/searchPlace'
import { reachesOthers } from '../reachesOthers'
import { once } from '../repeats'
import { instant, planFields, timeOf } from './plan'
import { type ActivityRow, activityShown, findActivity, ownActivity, REVIEW, statusOf } from './reading'
import { searchActivities } from './search'
import { addActivity, changeActivity, close, forgetActivity } from './writing'

/** What people plan to do with others. */
export const activities: Feature = {
  name: 'activities',
  tables: [
    `CREATE TABLE activity (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      ownerId TEXT NOT NULL,
      ownerAge INTEGER,
      categoryId INTEGER NOT NULL,
      costType INTEGER NOT NULL,
      -- both are missing for one that goes on
      startAt INTEGER,
      endAt INTEGER,
      deadlineAt INTEGER NOT NULL,
      createdAt INTEGER NOT NULL,
      closed TEXT NOT NULL DEFAULT '',
      maxParticipants INTEGER NOT NULL,
      -- places, with the organiser's own
      taken INTEGER NOT NULL DEFAULT 0,
      views INTEGER NOT NULL DEFAULT 0,
      longitude REAL NOT NULL,
      latitude REAL NOT NULL,
      city TEXT NOT NULL,
      district TEXT NOT NULL,
      words TEXT NOT NULL,
      plan TEXT NOT NULL
    );
    CREATE INDEX activityOfOwner ON activity(ownerId);
    CREATE INDEX activityFound ON activity(closed, createdAt, endAt, startAt, categoryId, costType, ownerAge,
      longitude, latitude, city, district, deadlineAt, maxParticipants, taken, views);
    CREATE TABLE activityViewer (
      activityId INTEGER NOT NULL, userId TEXT NOT NULL, PRIMARY KEY (activityId, userId)
    ) WITHOUT ROWID`,
  ],

  serve(app, { db }) {
    app.get('/activity/category/list', () => ok(categories))

    app.get('/activity/page', (request) => {
      const asked = input(request, {
        keyword: upTo(100),
        categoryId: whole,
        sortType: whole,
        isLongTerm: (value) => (text(value) ? flag(value) : undefined),
        costType: whole,
        minAge: whole,
        maxAge: whole,
        startTime: day,
        startAt: instant,
        ...placeAsked,
        ...paging,
      })
      const { result, total } = searchActivities(db, asked, {
        ...asked,
        keyword: asked.keyword.trim().toLowerCase(),
        from: asked.startAt ?? asked.startTime,
        ...placeOf(asked),
        sort: asked.sortType,
      })
      const here = asked.location
      return ok({ records: result.map((row) => activityShown(db, request.me, row, { here })), total })
    })

    app.get('/activity/detail', (request) => {
      const row = findActivity(db, request.me, input(request, { id: whole }).id)
      if (row.ownerId !== request.me) see(db, row, request.me)
      return ok(activityShown(db, request.me, row, { whole: true }))
    })

    app.get('/activity/my', (request) => {
      const { type, ...asked } = input(request, { type: text, ...paging })
      const condition = tabs[type]
      if (!condition) throw new Refusal(400, '没有这样的列表')
      const { result, total } = page<ActivityRow>(
        db,
        asked,
        `SELECT activity.* FROM activity
         LEFT JOIN activitySignUp ON activityId = id AND userId = ?1
         WHERE (ownerId = ?1 OR userId = ?1) AND createdAt <= ?2 AND ${condition} ORDER BY id DESC`,
        request.me,
        Date.now(),
      )
      return ok({ records: result.map((row) => activityShown(db, request.me, row)), total })
    })

    app.post('/activity/create', reachesOthers, (request) => {
      const plan = input(request, planFields)
      const create = () => ({ id: addActivity(db, request.me, plan) })
      const isOn = ({ id }: { id: number }) => statusOf(findActivity(db, request.me, id)) !== 'cancelled'
      return ok(once(db, request, create, isOn))
    })

    app.post('/activity/update', (request) => {
      const { id, ...plan } = input(request, { id: whole, ...planFields })
      transaction(db, () => {
        const own = ownActivity(db, request.me, id)
        // One that goes on never starts.
        const row = own.startAt === null && statusOf(own) === 'ongoing' ? own : beforeStart(own)
        if (plan.maxParticipants < row.taken) {
          throw new Refusal(400, `已有${row.taken}人报名，活动人数不能更少`)
        }
        changeActivity(db, row, plan)
      })
      return ok()
    })

    app.post('/activity/cancel', (request) => {
      const { activityId } = input(request, { activityId: whole })
      const row = ownActivity(db, request.me, activityId)
      const status = statusOf(row)
      if (status !== 'cancelled') {
        close(db, beforeStart(row).id, status === 'pending' ? 'withdrawn' : 'cancelled')
      }
      return ok()
    })

    app.post('/activity/end', (request) => {
      const row = ownActivity(db, request.me, input(request, { activityId: whole }).activityId)
      if (row.closed !== 'ended' && statusOf(row) !== 'ongoing')
        throw new Refusal(400, '只有进行中的活动可以结束')
      close(db, row.id, 'ended')
      return ok()
    })
  },

  forget(db, userId) {
    const own = all<ActivityRow>(db, 'SELECT * FROM activity WHERE ownerId = ?', userId)
    for (const row of own) forgetActivity(db, row)
    run(db, 'DELETE FROM activityViewer WHERE userId = ?', userId)
  },
}

/** A day such as "2026-03-07", by its first moment. */
const day: Check<number | undefined> = (value) => {
  const [given] = /^\d{4}-\d\d-\d\d/.exec(text(value)) ?? []
  const time = given ? timeOf(`${given} 00:00:00`) : NaN
  if (text(value) && Number.isNaN(time)) throw new Refusal(400, '请选择有效的日期')
  return given ? time : undefined
}

const over = `(closed IN ('withdrawn', 'cancelled', 'ended') OR (closed = '' AND coalesce(endAt, ?2 + 1) <= ?2))`

/** The lists of one's own, by their `type`. */
const tabs: Record<string, string> = {
  1: 'ownerId = ?1',
  2: 'ownerId <> ?1',
  3: `ownerId = ?1 AND closed = '' AND createdAt > ?2 - ${REVIEW}`,
  4: `${over} AND status IS NOT 'rejected'`,
}

function see(db: Database, { id }: ActivityRow, userId: string) {
  const sql = 'INSERT OR IGNORE INTO activityViewer VALUES (?, ?) RETURNING 1'
  if (first(db, sql, id, userId)) run(db, 'UPDATE activity SET views = views + 1 WHERE id = ?', id)
}

function beforeStart(row: ActivityRow) {
  if (!['pending', 'approved'].includes(statusOf(row))) throw new Refusal(400, '活动已经开始或结束')
  return row
}
