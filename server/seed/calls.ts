/*
 * Sends records of past calls as messages and sets up two meetings, one running and one tomorrow.
 * The running one is stored first, because the invitation sent to the group carries its id.
 * Meeting times are in whole seconds, while messages are sent with times in milliseconds.
 */
import { MessageContentType } from '../../src/cvk/messages/contentTypes'
import { addMeeting, keepMeeting } from '../calls/meetings'
import { missed, recordOf, talkedFor } from '../calls/records'
import type { Context } from '../context'
import { timeOf } from './replay'

interface Called {
  from: string
  /** a person or a group */
  to: string
  /**
   * Who was called; for a group these are its members, not the group itself.
   */
  people: string[]
  daysAgo: number
  time: string
  /** none: nobody answered */
  seconds?: number
  audioOnly?: boolean
}

const called: Called[] = [
  { from: 'chen', to: 'lin', people: ['lin'], daysAgo: 4, time: '20:22', seconds: 754 },
  { from: 'ye', to: 'lin', people: ['lin'], daysAgo: 2, time: '22:02', audioOnly: true },
  { from: 'gu', to: 'hike', people: ['chen', 'su'], daysAgo: 1, time: '19:22', seconds: 406 },
]

/**
 * In seconds, to fit the meeting times.
 */
const DAY = 24 * 3600

/** Calls that people remember, and meetings to come. */
export function calls(ctx: Context) {
  const { db, im } = ctx
  for (const { from, to, people, daysAgo, time, seconds, audioOnly = false } of called) {
    const at = timeOf(daysAgo, time)
    // Type 1 goes with the group hike, type 0 with a person.
    const conversation = { type: to === 'hike' ? 1 : 0, target: to, line: 0 }
    // A length of 0 would count as missed too.
    const how = seconds ? talkedFor(at, seconds) : missed(at)
    im.send(from, conversation, recordOf({ callId: `${from}-${to}`, audioOnly, people, ...how }), at)
  }

  const rules = { advance: false, noJoinBeforeStart: false, audience: false, allowSwitchMode: true }
  const now = Math.ceil(Date.now() / 1000)
  // Began an hour ago and lasts a week, so it is still running for days after seeding.
  const running = {
    conferenceTitle: '周末徒步 · 行前会',
    pin: '2718',
    startTime: now - 3600,
    endTime: now + 7 * DAY,
  }
  const id = addMeeting(db, 'gu', { ...running, ...rules }, '260101888')
  keepMeeting(db, id, 'lin')
  // One day ahead at 20:00; adding 7200 ends it two hours later.
  const tomorrow = Math.ceil(timeOf(-1, '20:00') / 1000)
  const reading = { conferenceTitle: '每月一本书 · 线上读书会', pin: '3141', password: '1984' }
  addMeeting(db, 'lin', { ...reading, ...rules, startTime: tomorrow, endTime: tomorrow + 7200 }, '260102666')
  invite(ctx, id, running)
}

function invite(
  { im }: Context,
  id: string,
  { conferenceTitle, pin, startTime }: { conferenceTitle: string; pin: string; startTime: number },
) {
  // The start is turned from seconds into milliseconds here.
  const invitation = {
    h: 'gu',
    s: startTime * 1000,
    t: conferenceTitle,
    d: '路线、天气和分工',
    audience: 0,
    advanced: 0,
    a: 0,
    p: pin,
  }
  im.send(
    'gu',
    { type: 1, target: 'hike', line: 0 },
    {
      type: MessageContentType.CONFERENCE_CONTENT_TYPE_INVITE,
      content: id,
      pushContent: '会议邀请',
      binaryContent: Buffer.from(JSON.stringify(invitation)).toString('base64'),
    },
    timeOf(1, '19:31'),
  )
}
