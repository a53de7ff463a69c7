import { timeText } from '../base/timeText'

const HOUR = 3600_000

/** An activity as a phone publishes it, two days before it begins. */
export const testPlan = (now = Date.now()) => ({
  title: '香八拉',
  content: '慢慢走',
  categoryId: 1,
  meetingAddress: '苹果园地铁站',
  meetingLongitude: 116.177,
  meetingLatitude: 39.926,
  activityAddress: '香山公园',
  activityLongitude: 116.188,
  activityLatitude: 39.99,
  maxParticipants: 3,
  isLongTerm: false,
  startTime: timeText(now + 48 * HOUR),
  endTime: null,
  registrationDeadline: timeText(now + 46 * HOUR),
  costType: 7,
  pigeonFee: '',
  images: [],
  video: '',
})
