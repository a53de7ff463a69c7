import type { Database } from 'libsql'
import { Refusal, ok } from '../base/answers'
import { text, upTo, whole } from '../base/checks'
import { transaction } from '../base/database'
import { input } from '../base/input'
import { all, run } from '../base/sql'
import { requireUnblocked } from '../blocks'
import type { Feature } from '../context'
import { reachesOthers } from '../reachesOthers'
import { findActivity, ownActivity, participantsOf, signUpOf, statusOf, versionOf } from './reading'

/** Who comes along. A sign-up takes a place at once, and a refusal frees it. */
export const signUps: Feature = {
  name: 'activitySignUps',
  tables: [
    `CREATE TABLE activitySignUp (
      activityId INTEGER NOT NULL,
      userId TEXT NOT NULL,
      status TEXT NOT NULL,
      message TEXT NOT NULL,
      time INTEGER NOT NULL,
      PRIMARY KEY (activityId, userId)
    ) WITHOUT ROWID;
    CREATE INDEX signUpOfUser ON activitySignUp(userId)`,
  ],

  serve(app, { db }) {
    app.post('/activity/join', reachesOthers, (request) => {
      const { activityId, message, version } = input(request, {
        activityId: whole,
        message: upTo(200),
        version: text,
      })
      const isNew = !signUpOf(db, activityId, request.me)
      if (isNew && version && version !== versionOf(findActivity(db, request.me, activityId))) {
        throw new Refusal(409, '活动刚刚更改，请确认后再报名')
      }
      signUp(db, request.me, activityId, message)
      return ok()
    })

    app.get('/activity/participants', (request) => {
      const { id, ownerId } = findActivity(db, request.me, input(request, { activityId: whole }).activityId)
      return ok(participantsOf(db, id, undefined, ownerId === request.me))
    })

    const person = { activityId: whole, userId: text }
    app.post('/activity/participant/approve', (request) => {
      const { activityId, userId } = input(request, person)
      decide(db, ownActivity(db, request.me, activityId).id, userId, 'approved')
      return ok()
    })
    app.post('/activity/participant/reject', (request) => {
      const { activityId, userId } = input(request, person)
      decide(db, ownActivity(db, request.me, activityId).id, userId, 'rejected')
      return ok()
    })
  },

  forget(db, userId) {
    const sql = `SELECT activityId, status FROM activitySignUp WHERE userId = ?`
    for (const { activityId, status } of all<{ activityId: number; status: string }>(db, sql, userId)) {
      if (status !== 'rejected') run(db, 'UPDATE activity SET taken = taken - 1 WHERE id = ?', activityId)
    }
    run(db, 'DELETE FROM activitySignUp WHERE userId = ?', userId)
  },
}

/** Who has signed up already stays so. */
export function signUp(db: Database, me: string, activityId: number, message: string, time = Date.now()) {
  transaction(db, () => {
    const row = findActivity(db, me, activityId)
    const known = signUpOf(db, activityId, me)
    if (known?.status === 'rejected') throw new Refusal(403, '发起人没有通过你的报名')
    if (known) return
    requireUnblocked(db, me, row.ownerId)
    const isOpen = ['approved', 'ongoing'].includes(statusOf(row, time))
    if (!isOpen || time >= row.deadlineAt) throw new Refusal(400, '报名已截止')
    if (row.taken >= row.maxParticipants) throw new Refusal(400, '人数已满')
    run(db, `INSERT INTO activitySignUp VALUES (?, ?, 'pending', ?, ?)`, activityId, me, message, time)
    run(db, 'UPDATE activity SET taken = taken + 1 WHERE id = ?', activityId)
  })
}

/** Each sign-up is decided once. */
export function decide(db: Database, activityId: number, userId: string, status: 'approved' | 'rejected') {
  transaction(db, () => {
    const known = signUpOf(db, activityId, userId)
    if (known?.status === status) return
    if (known?.status !== 'pending') throw new Refusal(400, '这条报名已经处理过了')
    const sql = 'UPDATE activitySignUp SET status = ? WHERE activityId = ? AND userId = ?'
    run(db, sql, status, activityId, userId)
    if (status === 'rejected') run(db, 'UPDATE activity SET taken = taken - 1 WHERE id = ?', activityId)
  })
}
