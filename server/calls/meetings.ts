import { randomInt } from 'node:crypto'
import type { FastifyInstance } from 'fastify'
import type { Database } from 'libsql'
import type { ConferenceInfo, NewConference } from '../../src/api/conferences'
import { EndReason } from '../../src/native/calls/protocol'
import { ok, Refusal } from '../base/answers'
import { flag, name, text, upTo, whole } from '../base/checks'
import { transaction } from '../base/database'
import { input } from '../base/input'
import { all, first, run } from '../base/sql'
import { Tries } from '../base/tries'
import { isBlocked } from '../im/rights'
import { once } from '../repeats'

export const meetingTables = [
  `CREATE TABLE meeting (
     conferenceId TEXT PRIMARY KEY,
     conferenceTitle TEXT NOT NULL,
     password TEXT NOT NULL,
     pin TEXT NOT NULL,
     owner TEXT NOT NULL,
     focus TEXT,
     startTime INTEGER NOT NULL,
     endTime INTEGER NOT NULL,
     audience INTEGER NOT NULL,
     advance INTEGER NOT NULL,
     allowSwitchMode INTEGER NOT NULL,
     noJoinBeforeStart INTEGER NOT NULL,
     recording INTEGER NOT NULL DEFAULT 0
   );
   -- who has once shown that they may enter; kept: the meeting is among their favourites
   CREATE TABLE meetingGuest (
     conferenceId TEXT NOT NULL,
     userId TEXT NOT NULL,
     kept INTEGER NOT NULL DEFAULT 0,
     PRIMARY KEY (userId, conferenceId)
   ) WITHOUT ROWID`,
]

type Row = Omit<ConferenceInfo, 'managers' | 'password'> & { password: string }

const titled = name(50)
const fields = {
  conferenceTitle: titled,
  startTime: whole,
  endTime: whole,
  audience: flag,
  advance: flag,
  allowSwitchMode: flag,
  noJoinBeforeStart: flag,
}

/** Writes down a new meeting, which is among its owner's favourites, and answers its number. */
export function addMeeting(db: Database, owner: string, info: NewConference, id = newNumber(db)) {
  const { conferenceTitle, password = '', pin, startTime, endTime, ...switches } = info
  const { audience, advance, allowSwitchMode, noJoinBeforeStart } = switches
  transaction(db, () => {
    run(
      db,
      `INSERT INTO meeting (conferenceId, conferenceTitle, password, pin, owner, startTime, endTime, audience,
         advance, allowSwitchMode, noJoinBeforeStart) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      id,
      conferenceTitle,
      password,
      pin,
      owner,
      startTime,
      endTime,
      Number(audience),
      Number(advance),
      Number(allowSwitchMode),
      Number(noJoinBeforeStart),
    )
    keepMeeting(db, id, owner)
  })
  return id
}

function newNumber(db: Database): string {
  const id = String(randomInt(100_000_000, 1_000_000_000))
  return find(db, id) ? newNumber(db) : id
}

const find = (db: Database, id: string) => first<Row>(db, 'SELECT * FROM meeting WHERE conferenceId = ?', id)

/** Puts a meeting among somebody's favourites. */
export function keepMeeting(db: Database, id: string, userId: string) {
  const sql = `INSERT INTO meetingGuest VALUES (?, ?, 1) ON CONFLICT DO UPDATE SET kept = 1`
  run(db, sql, id, userId)
}

/** Chinese keyboards write wide digits, and leave blanks behind words: nobody hears those. */
const asSaid = (password: string) => password.normalize('NFKC').trim()

/** A meeting without a password is open to whoever knows its number. */
function isOpenTo(db: Database, { owner, password, conferenceId }: Row, userId: string) {
  const sql = 'SELECT 1 FROM meetingGuest WHERE conferenceId = ? AND userId = ?'
  return owner === userId || !password || !!first(db, sql, conferenceId, userId)
}

/** The record as somebody may see it. */
function seenBy(userId: string, { password, ...row }: Row): ConferenceInfo {
  return {
    ...row,
    ...(row.owner === userId && password ? { password } : {}),
    managers: [],
    audience: !!row.audience,
    advance: !!row.advance,
    allowSwitchMode: !!row.allowSwitchMode,
    noJoinBeforeStart: !!row.noJoinBeforeStart,
    recording: !!row.recording,
  }
}

/** Of a closed account nothing is left to go to. */
export function forgetMeetings(db: Database, userId: string) {
  const own = 'SELECT conferenceId FROM meeting WHERE owner = ?1'
  run(db, `DELETE FROM meetingGuest WHERE userId = ?1 OR conferenceId IN (${own})`, userId)
  run(db, 'DELETE FROM meeting WHERE owner = ?', userId)
}

/** For the running calls: whether somebody may enter a meeting now. */
export function admit(db: Database, id: string, userId: string, pin: string) {
  const meeting = find(db, id)
  const now = Date.now() / 1000
  if (!meeting || meeting.endTime <= now) return EndReason.RoomNotExist
  if (!isOpenTo(db, meeting, userId) || pin !== meeting.pin) return EndReason.RoomNotExist
  if (isBlocked(db, meeting.owner, userId)) return EndReason.RoomNotExist
  if (meeting.noJoinBeforeStart && meeting.startTime > now) return EndReason.RoomNotExist
  const { conferenceTitle: title, owner, audience, allowSwitchMode } = meeting
  return { title, owner, isLed: !!audience && !allowSwitchMode }
}

/**
 * Somebody is inside: a meeting that would be over within two minutes lasts a quarter of an hour longer. False for one
 * that is gone, as with its host's account.
 */
export function prolong(db: Database, id: string) {
  const sql =
    'UPDATE meeting SET endTime = max(endTime, ?1) + 900 WHERE conferenceId = ?2 AND endTime < ?1 + 120'
  run(db, sql, Math.ceil(Date.now() / 1000), id)
  return !!find(db, id)
}

export function serveMeetings(app: FastifyInstance, db: Database, destroyed: (id: string) => void) {
  const tries = new Tries(10, (minutes) => `密码错误次数过多，请 ${minutes} 分钟后再试`)

  /** Nobody goes through the numbers to find out which there are. */
  const searches = new Tries(20, (minutes) => `查询次数过多，请 ${minutes} 分钟后再试`)

  function known(userId: string, id: string) {
    searches.require(userId)
    const meeting = find(db, id)
    if (meeting) return meeting
    searches.count(userId)
    throw new Refusal(404, '没有这个会议')
  }

  /** The meeting that a request names, if it is open to the user. */
  function meetingFor(userId: string, id: string) {
    const meeting = known(userId, id)
    if (!isOpenTo(db, meeting, userId)) throw new Refusal(403, '请输入会议密码')
    return meeting
  }

  function own(userId: string, id: string) {
    const meeting = meetingFor(userId, id)
    if (meeting.owner !== userId) throw new Refusal(403, '只有会议的发起人可以这样做')
    return meeting
  }

  app.post('/conference/create', (request) => {
    const info = input(request, { ...fields, password: upTo(4), pin: upTo(5) })
    const create = () => {
      if (info.endTime > Math.max(info.startTime, Date.now() / 1000)) return addMeeting(db, request.me, info)
      throw new Refusal(400, '结束时间不能早于开始时间')
    }
    return ok(once(db, request, create, (id) => !!find(db, id)))
  })

  app.post('/conference/info', async (request) => {
    const { conferenceId, password } = input(request, { conferenceId: text, password: text })
    const { me } = request
    const meeting = known(me, conferenceId)
    if (password && !isOpenTo(db, meeting, me)) {
      const isRight = () => asSaid(password) === asSaid(meeting.password) || password === meeting.pin
      if (!(await tries.try(`${me} ${conferenceId}`, isRight))) throw new Refusal(403, '会议密码错误')
      run(db, 'INSERT OR IGNORE INTO meetingGuest VALUES (?, ?, 0)', conferenceId, me)
    }
    return ok(seenBy(me, meetingFor(me, conferenceId)))
  })

  app.post('/conference/fav_conferences', ({ me }) => {
    const rows = all<Row>(
      db,
      `SELECT meeting.* FROM meetingGuest JOIN meeting USING (conferenceId)
       WHERE userId = ? AND kept = 1 ORDER BY endTime < unixepoch(), startTime`,
      me,
    )
    return ok(rows.map((row) => seenBy(me, row)))
  })

  app.post('/conference/fav/:id', (request) => {
    const { id } = input(request, { id: text })
    keepMeeting(db, meetingFor(request.me, id).conferenceId, request.me)
    return ok()
  })

  app.post('/conference/unfav/:id', (request) => {
    const { id } = input(request, { id: text })
    run(db, 'UPDATE meetingGuest SET kept = 0 WHERE conferenceId = ? AND userId = ?', id, request.me)
    return ok()
  })

  app.post('/conference/is_fav/:id', (request) => {
    const { id } = input(request, { id: text })
    const sql = 'SELECT 1 FROM meetingGuest WHERE conferenceId = ? AND userId = ? AND kept = 1'
    return ok(!!first(db, sql, id, request.me))
  })

  app.post('/conference/destroy/:id', (request) => {
    const { id } = input(request, { id: text })
    own(request.me, id)
    run(db, 'DELETE FROM meeting WHERE conferenceId = ?', id)
    run(db, 'DELETE FROM meetingGuest WHERE conferenceId = ?', id)
    destroyed(id)
    return ok()
  })

  app.post('/conference/focus/:id', (request) => {
    const { id, userId } = input(request, { id: text, userId: text })
    own(request.me, id)
    run(db, 'UPDATE meeting SET focus = ? WHERE conferenceId = ?', userId || null, id)
    return ok()
  })
}
