import type { Database } from 'libsql'
import type { ActivityPlan } from '../../src/api'
import { getUser } from '../accounts/users'
import { Refusal } from '../base/answers'
import { transaction } from '../base/database'
import { first, run } from '../base/sql'
import { cityAt, districtAt } from '../places/places'
import { checkPlaces, deadlineOf, spanOf } from './plan'
import { type ActivityRow, statusOf } from './reading'

/** The organiser has the first place. */
export function addActivity(db: Database, me: string, plan: ActivityPlan, time = Date.now()): number {
  checkAhead(plan, undefined, time)
  return transaction(db, () => {
    const sql = `INSERT INTO activity (ownerId, createdAt, taken, categoryId, costType, deadlineAt,
      maxParticipants, longitude, latitude, city, district, words, plan)
      VALUES (?, ?, 1, 0, 0, 0, 0, 0, 0, '', '', '', '') RETURNING id`
    const { id } = first<{ id: number }>(db, sql, me, time)!
    write(db, { id, ownerId: me }, plan)
    run(db, `INSERT INTO activitySignUp VALUES (?, ?, 'approved', '', ?)`, id, me, time)
    return id
  })
}

/** Puts a changed plan in the place of the one that stands. */
export function changeActivity(db: Database, row: ActivityRow, plan: ActivityPlan) {
  checkAhead(plan, row)
  write(db, row, plan)
}

/** What stands already, `before`, may have passed meanwhile. */
function checkAhead(plan: ActivityPlan, before?: ActivityRow, now = Date.now()) {
  const { startAt } = spanOf(plan)
  const deadlineAt = deadlineOf(plan)
  if (startAt !== null && startAt <= now) throw new Refusal(400, '活动开始时间已经过去')
  if (deadlineAt !== before?.deadlineAt && deadlineAt <= now) throw new Refusal(400, '报名截止时间已经过去')
}

function write(db: Database, { id, ownerId }: Pick<ActivityRow, 'id' | 'ownerId'>, plan: ActivityPlan) {
  checkPlaces(plan)
  const { startAt, endAt } = spanOf(plan)
  const meeting = { longitude: plan.meetingLongitude, latitude: plan.meetingLatitude }
  const words = [plan.title, plan.content, plan.meetingAddress, plan.activityAddress]
  run(
    db,
    `UPDATE activity SET ownerAge = ?, categoryId = ?, costType = ?, startAt = ?, endAt = ?, deadlineAt = ?,
       maxParticipants = ?, longitude = ?, latitude = ?, city = ?, district = ?, words = ?, plan = ?
     WHERE id = ?`,
    getUser(db, ownerId)?.profile.age ?? null,
    plan.categoryId,
    plan.costType,
    startAt,
    endAt,
    deadlineOf(plan),
    plan.maxParticipants,
    meeting.longitude,
    meeting.latitude,
    cityAt(meeting)?.name ?? '',
    districtAt(meeting),
    words.join('\n').toLowerCase(),
    JSON.stringify(plan),
    id,
  )
}

export const close = (db: Database, id: number, how: ActivityRow['closed']) =>
  run(db, 'UPDATE activity SET closed = ? WHERE id = ?', how, id)

/** Its organiser is gone: those who would come find what it was, where and when, and that it is cancelled. */
export function forgetActivity(db: Database, row: ActivityRow) {
  for (const table of ['activityMessage', 'activityViewer']) {
    run(db, `DELETE FROM ${table} WHERE activityId = ?`, row.id)
  }
  if (isExpected(db, row)) return callOff(db, row)
  run(db, 'DELETE FROM activitySignUp WHERE activityId = ?', row.id)
  run(db, 'DELETE FROM activity WHERE id = ?', row.id)
}

/** Somebody else has the date in mind. */
function isExpected(db: Database, row: ActivityRow) {
  const sql = `SELECT 1 FROM activitySignUp WHERE activityId = ? AND userId <> ? AND status <> 'rejected'`
  return ['approved', 'ongoing'].includes(statusOf(row)) && !!first(db, sql, row.id, row.ownerId)
}

function callOff(db: Database, { id, plan }: ActivityRow) {
  const left: ActivityPlan = { ...JSON.parse(plan), content: '', pigeonFee: '0', images: [], video: '' }
  const sql = `UPDATE activity SET closed = 'cancelled', ownerAge = NULL, words = '', plan = ? WHERE id = ?`
  run(db, sql, JSON.stringify(left), id)
}
