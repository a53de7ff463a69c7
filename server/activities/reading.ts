import { createHash } from 'node:crypto'
import type { Database } from 'libsql'
import type {
  ActivityParticipant,
  ActivityPerson,
  ActivityPlan,
  ActivityRecord,
  ActivityStatus,
} from '../../src/api'
import { getUser } from '../accounts/users'
import { Refusal } from '../base/answers'
import { all, first } from '../base/sql'
import { timeText } from '../base/timeText'
import { categories } from '../groups'
import type { Spot } from '../places/places'
import { distanceBetween } from '../places/searchPlace'

export interface ActivityRow {
  id: number
  ownerId: string
  startAt: number | null
  endAt: number | null
  deadlineAt: number
  createdAt: number
  /** how it ended before its time, "withdrawn" even before its review; "" when it didn't */
  closed: '' | 'rejected' | 'withdrawn' | 'cancelled' | 'ended'
  maxParticipants: number
  taken: number
  views: number
  /** what the organiser says of it, as JSON */
  plan: string
}

/** So long the reviewer, whom the server plays, takes for each. */
export const REVIEW = 10_000
/** So many sign-ups make it hot. */
const HOT = 8

export function statusOf(row: ActivityRow, now = Date.now()): ActivityStatus {
  if (row.closed) return row.closed === 'withdrawn' ? 'cancelled' : row.closed
  if (now < row.createdAt + REVIEW) return 'pending'
  if (row.startAt !== null && now < row.startAt) return 'approved'
  return row.endAt !== null && now >= row.endAt ? 'ended' : 'ongoing'
}

/** What isn't approved is seen by its organiser alone. */
export function findActivity(db: Database, me: string, id: number): ActivityRow {
  const row = first<ActivityRow>(db, 'SELECT * FROM activity WHERE id = ?', id)
  const isApproved = row && row.closed !== 'withdrawn' && !['pending', 'rejected'].includes(statusOf(row))
  if (!row || (row.ownerId !== me && !isApproved)) {
    throw new Refusal(404, '活动不存在或已删除')
  }
  return row
}

export function ownActivity(db: Database, me: string, id: number) {
  const row = findActivity(db, me, id)
  if (row.ownerId !== me) throw new Refusal(403, '只有发起人可以这样做')
  return row
}

export function personOf(db: Database, userId: string): ActivityPerson {
  const user = getUser(db, userId)
  if (!user || user.deleted) {
    return {
      userId: '',
      avatar: '',
      displayName: user?.displayName ?? '',
      verified: false,
      gender: 0,
      age: null,
    }
  }
  const { age = null, verified = false } = user.profile
  const { displayName, portrait: avatar, gender } = user
  return { userId, avatar, displayName, verified, gender, age }
}

interface SignUpRow {
  userId: string
  status: ActivityParticipant['status']
  message: string
  time: number
}

/** Tells whether somebody has read the plan as it stands now. */
export const versionOf = ({ plan }: ActivityRow) => createHash('sha256').update(plan).digest('base64url')

export const signUpOf = (db: Database, activityId: number, userId: string) =>
  first<SignUpRow>(db, 'SELECT * FROM activitySignUp WHERE activityId = ? AND userId = ?', activityId, userId)

/** Who comes along, as they signed up; who was refused only for whoever decides. */
export function participantsOf(db: Database, activityId: number, most = 10_000, refusedToo = false) {
  const sql = `SELECT * FROM activitySignUp WHERE activityId = ? AND (? OR status <> 'rejected')
    ORDER BY time, userId LIMIT ?`
  return all<SignUpRow>(db, sql, activityId, Number(refusedToo), most).map(
    ({ userId, status, message, time }): ActivityParticipant => {
      const person = personOf(db, userId)
      return { ...person, nickname: person.displayName, joinTime: timeText(time), message, status }
    },
  )
}

/** So many faces does a list show. */
const FACES = 5

/** What a plan holds of a field that is younger than it. */
const blank: ActivityPlan = {
  title: '',
  content: '',
  categoryId: 0,
  meetingAddress: '',
  meetingLongitude: 0,
  meetingLatitude: 0,
  activityAddress: '',
  activityLongitude: 0,
  activityLatitude: 0,
  maxParticipants: 0,
  isLongTerm: false,
  startTime: null,
  endTime: null,
  registrationDeadline: '',
  costType: 0,
  pigeonFee: '0',
  images: [],
  video: '',
}

export function activityShown(
  db: Database,
  me: string,
  row: ActivityRow,
  { here, whole = false }: { here?: Spot; whole?: boolean } = {},
): ActivityRecord {
  const plan: ActivityPlan = { ...blank, ...JSON.parse(row.plan) }
  const meeting = { longitude: plan.meetingLongitude, latitude: plan.meetingLatitude }
  const joinStatus = signUpOf(db, row.id, me)?.status ?? ''
  const { count } = first<{ count: number }>(
    db,
    'SELECT count(*) AS count FROM activityMessage WHERE activityId = ?',
    row.id,
  )!
  return {
    ...plan,
    startAt: row.startAt,
    endAt: row.endAt,
    deadlineAt: row.deadlineAt,
    id: row.id,
    version: versionOf(row),
    categoryName: categories.find(({ id }) => id === plan.categoryId)?.name ?? '',
    distance: here && distanceBetween(here, meeting),
    currentParticipants: row.taken,
    isHot: row.taken > HOT,
    isJoined: joinStatus === 'pending' || joinStatus === 'approved',
    joinStatus,
    creator: personOf(db, row.ownerId),
    participants: participantsOf(db, row.id, whole ? undefined : FACES),
    status: statusOf(row),
    viewCount: row.views,
    messageCount: count,
    joinCount: row.taken - 1,
    createTime: timeText(row.createdAt),
  }
}
