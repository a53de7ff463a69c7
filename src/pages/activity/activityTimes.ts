import { timeOf, timeText } from '@/components/timeAgo'
import { now } from '@/store/now'

const HOUR = 3600_000

interface Times {
  startTime: string | null
  endTime: string | null
  registrationDeadline: string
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
export function dayText(text: string | null) {
  const time = timeOf(text)
  if (Number.isNaN(time)) return '长期活动'
  const date = new Date(time)
  const clock = timeText(time).slice(11, 16)
  const days = Math.round(
    (new Date(time).setHours(0, 0, 0, 0) - new Date(now()).setHours(0, 0, 0, 0)) / 86_400_000,
  )
  const near = ['今天', '明天', '后天'][days]
  return `${near ?? `${date.getMonth() + 1}月${date.getDate()}日 周${weekdays[date.getDay()]}`} ${clock}`
}
