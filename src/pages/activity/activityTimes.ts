import type { ActivityInstants } from '@/api'
import { timeOf, timeText } from '@/components/timeAgo'
import { now } from '@/store/now'

const HOUR = 3600_000

interface Times {
  startTime: string | null
  endTime: string | null
  registrationDeadline: string
}

type Told = Times & ActivityInstants

/** In milliseconds; NaN for what an activity doesn't have. */
export const timesOf = (activity: Told) => ({
  start: activity.startAt ?? timeOf(activity.startTime),
  end: activity.endAt ?? timeOf(activity.endTime),
  deadline: activity.deadlineAt ?? timeOf(activity.registrationDeadline),
})

/** As the clocks here tell them, wherever they were written. */
export function textsOf(activity: Told): Times {
  const { start, end, deadline } = timesOf(activity)
  const { startTime, endTime, registrationDeadline } = activity
  return {
    startTime: startTime && timeText(start),
    endTime: endTime && timeText(end),
    registrationDeadline: registrationDeadline && timeText(deadline),
  }
}

/** As it is sent: texts say nothing of their zone. */
export function withInstants<Plan extends Times>(plan: Plan): Plan & ActivityInstants {
  const { startTime, endTime, registrationDeadline } = plan
  return {
    ...plan,
    startAt: timeOf(startTime),
    endAt: timeOf(endTime),
    deadlineAt: timeOf(registrationDeadline),
  }
}

/** What follows from another start: it ends four hours later, and one signs up until two hours before, or until then. */
export function withStart(times: Times, startTime: string): Times {
  const start = timeOf(startTime)
  if (Number.isNaN(start)) return { ...times, startTime }
  const early = start - 2 * HOUR
  const stays = timeOf(times.registrationDeadline) < start
  return {
    startTime,
    endTime: timeText(start + 4 * HOUR),
    registrationDeadline: stays ? times.registrationDeadline : timeText(early > now() ? early : start),
  }
}

const weekdays = '日一二三四五六'

/** "明天 07:00", "3月7日 周六 07:00" */
export function dayText(activity: Told) {
  const time = timesOf(activity).start
  if (Number.isNaN(time)) return '长期活动'
  const date = new Date(time)
  const clock = timeText(time).slice(11, 16)
  const days = Math.round(
    (new Date(time).setHours(0, 0, 0, 0) - new Date(now()).setHours(0, 0, 0, 0)) / 86_400_000,
  )
  const near = ['今天', '明天', '后天'][days]
  return `${near ?? `${date.getMonth() + 1}月${date.getDate()}日 周${weekdays[date.getDay()]}`} ${clock}`
}
