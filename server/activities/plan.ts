import type { ActivityPlan } from '../../src/api'
import { Refusal } from '../base/answers'
import { type Check, decimal, flag, listOf, text, upTo, whole } from '../base/checks'
import { ownPicture } from '../base/ownPicture'
import { categories } from '../groups'
import { isOnEarth } from '../places/places'
import { isFilm } from '../postMedia'

const HOUR = 3600_000

const must =
  (most: number, words: string): Check<string> =>
  (value) => {
    const given = upTo(most)(value).trim()
    if (!given) throw new Refusal(400, words)
    return given
  }

/** A local time such as "2026-03-07 09:05:12"; null for none. */
const time: Check<string | null> = (value) => {
  const given = text(value)
  if (!given) return null
  if (!/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(given) || Number.isNaN(timeOf(given))) {
    throw new Refusal(400, '请选择有效的时间')
  }
  return given
}

/** In milliseconds. */
export const timeOf = (given: string) => new Date(given.replace(' ', 'T')).getTime()

const amount: Check<string> = (value) => {
  const given = text(value) || '0'
  if (!/^\d{1,6}(\.\d{1,2})?$/.test(given)) throw new Refusal(400, '请输入有效的鸽子费')
  return given
}

const oneOf =
  (ids: number[], words: string): Check<number> =>
  (value) => {
    if (!ids.includes(whole(value))) throw new Refusal(400, words)
    return whole(value)
  }

const places: Check<number> = (value) => {
  const count = whole(value)
  if (count < 1 || count > 10_000) throw new Refusal(400, '请填写活动人数')
  return count
}

const pictures: Check<string[]> = (value) => {
  const addresses = listOf(ownPicture)(value ?? []).filter(Boolean)
  if (addresses.length > 9 || addresses.some(isFilm)) throw new Refusal(400, '最多只能选择9张图片')
  return addresses
}

/** In milliseconds; null from a phone that tells only the text. */
export const instant: Check<number | null> = (value) => whole(value) || null

/** In the order in which the form asks for them. */
export const planFields: { [Name in keyof ActivityPlan]-?: Check<ActivityPlan[Name]> } = {
  title: must(50, '请填写活动名称'),
  categoryId: oneOf(
    categories.map(({ id }) => id),
    '请选择活动类型',
  ),
  meetingAddress: must(200, '请选择集合地点'),
  meetingLongitude: decimal,
  meetingLatitude: decimal,
  activityAddress: must(200, '请填写活动地点'),
  activityLongitude: decimal,
  activityLatitude: decimal,
  maxParticipants: places,
  costType: oneOf([1, 2, 3, 4, 5, 6, 7], '请选择费用类型'),
  registrationDeadline: (value) => {
    const given = time(value)
    if (!given) throw new Refusal(400, '请选择报名截止时间')
    return given
  },
  isLongTerm: flag,
  startTime: time,
  endTime: time,
  startAt: instant,
  endAt: instant,
  deadlineAt: instant,
  content: must(300, '请填写活动介绍'),
  pigeonFee: amount,
  images: pictures,
  video: ownPicture,
}

/** When it begins and ends; both are missing for one that goes on. Without an end it takes four hours. */
export function spanOf(plan: ActivityPlan) {
  const { isLongTerm, startTime, endTime } = plan
  if (isLongTerm) return { startAt: null, endAt: null }
  if (!startTime) throw new Refusal(400, '请选择活动开始时间或勾选长期活动')
  const startAt = plan.startAt ?? timeOf(startTime)
  const endAt = endTime ? (plan.endAt ?? timeOf(endTime)) : startAt + 4 * HOUR
  if (endAt <= startAt) throw new Refusal(400, '活动结束时间不能早于或等于开始时间')
  return { startAt, endAt }
}

export const deadlineOf = (plan: ActivityPlan) => plan.deadlineAt ?? timeOf(plan.registrationDeadline)

export function checkPlaces(plan: ActivityPlan) {
  const spots = [
    { longitude: plan.meetingLongitude, latitude: plan.meetingLatitude },
    { longitude: plan.activityLongitude, latitude: plan.activityLatitude },
  ]
  if (!spots.every(isOnEarth)) throw new Refusal(400, '没有收到有效的位置')
}
