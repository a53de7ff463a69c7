/*
 * Fills the activity tables from the list of plans. Ages and papers are set on users who must
 * already exist, then the plans are added from the oldest to the newest. Days counted from today
 * become timestamps, and the fields pass the same kind of check as a form before the activity is
 * stored. Sign-ups, approvals, messages, views and closing follow in that order, since they need
 * the id of the stored activity.
 */
import { updateUser, getUser } from '../accounts/users'
import { addActivity, close } from '../activities/writing'
import { say } from '../activities/messages'
import { planFields } from '../activities/plan'
import { decide, signUp } from '../activities/signUps'
import { checked } from '../base/checks'
import { run } from '../base/sql'
import { timeText } from '../base/timeText'
import type { Context } from '../context'
import { placesAround } from '../places/places'
import { planned, type Planned } from './activityPlans'
import { type Media, postedMedia } from './media'
import { agesOfNeighbours } from './neighbours'
import { timeOf } from './replay'

const BEIJING = { longitude: 116.4, latitude: 39.91 }
const HOUR = 3600_000
const onTheMinute = (time: number) => new Date(time).setSeconds(0, 0)

/** How old people are, and who has shown their papers: no page sets that. */
const ages = { lin: 28, chen: 33, zhou: 30, su: 31, gu: 38, ye: 35, wang: 42, he: 29 }
const unverified = ['wang', 'he', 'n5', 'n9', 'n14']

/** What there is to do around here over the next months. */
export function activitiesOfScene(ctx: Context) {
  const { db } = ctx
  for (const [id, age] of [...Object.entries(ages), ...agesOfNeighbours]) {
    // Spreading the stored profile first keeps its other fields; an id without a user would throw
    // here.
    const profile = { ...getUser(db, id)!.profile, age, verified: !unverified.includes(id) }
    updateUser(db, id, { profile })
  }
  const media = postedMedia(ctx)
  for (const one of planned.toSorted((a, b) => b.madeDaysAgo - a.madeDaysAgo)) add(ctx, media, one)
}

function add({ db }: Context, media: Media, plan: Planned) {
  const {
    by,
    madeDaysAgo,
    inDays,
    clock = '09:00',
    hours = 4,
    places,
    joined = '',
    asking = '',
    asked = [],
  } = plan
  const made = timeOf(madeDaysAgo, '19:30')
  // A future day is a negative number of days ago: inDays 9 asks for timeOf(-9), and inDays -12
  // for timeOf(12), which is past.
  const startAt = inDays === undefined ? undefined : onTheMinute(timeOf(-inDays, clock))
  // Closed sign-ups get a deadline of noon yesterday. Otherwise it is the start, or 360 days ahead
  // for an activity without one.
  const deadline = onTheMinute(
    plan.closed === 'signUps' ? timeOf(1, '12:00') : (startAt ?? timeOf(-360, '12:00')),
  )
  // With one place named, people meet where the activity is.
  const [meeting, goal = meeting] = plan.where.split(' ').map((name) => placesAround(BEIJING, name, 3000)[0]!)
  const written = {
    title: plan.title,
    content: plan.content,
    categoryId: plan.about,
    meetingAddress: meeting!.name,
    meetingLongitude: meeting!.longitude,
    meetingLatitude: meeting!.latitude,
    activityAddress: goal!.name,
    activityLongitude: goal!.longitude,
    activityLatitude: goal!.latitude,
    maxParticipants: places,
    isLongTerm: !startAt,
    startTime: startAt && timeText(startAt),
    endTime: startAt && timeText(startAt + hours * HOUR),
    registrationDeadline: timeText(deadline),
    costType: plan.cost,
    pigeonFee: plan.deposit,
    images: media(plan.images ?? ''),
    video: media(plan.video ?? '')[0],
  }
  const id = addActivity(db, by, checked(planFields, written), made)

  const people = joined.split(' ').filter(Boolean)
  for (const [i, who] of [...people, ...asking.split(' ').filter(Boolean)].entries()) {
    // Sign-ups come an hour apart and stay a millisecond before the deadline: the third person of
    // a plan made at 19:30 signs up at 22:30.
    signUp(db, who, id, '我想参加这个活动', Math.min(made + (i + 1) * HOUR, deadline - 1))
  }
  // Those in asking are left out, so their requests stay undecided.
  for (const who of people) decide(db, id, who, 'approved')
  for (const [i, line] of asked.entries()) {
    const [who = '', words = ''] = line.split(': ')
    say(db, who, id, words, made + (i + 2) * HOUR)
  }
  // Five joined and id 3 give 45 + 39 = 84 views.
  run(db, 'UPDATE activity SET views = ? WHERE id = ?', people.length * 9 + ((id * 13) % 40), id)
  // "signUps" needs no closing, as the past deadline already expresses it.
  if (plan.closed && plan.closed !== 'signUps') close(db, id, plan.closed)
}
