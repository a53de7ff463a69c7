/*
 * Turns a timestamp into a text that gets shorter the nearer its calendar day is to today.
 */
import { timeText } from '@/components/timeAgo'
import { now } from '@/store/now'

const DAY = 24 * 3600_000

/** When somebody asked: "09:05", "昨天 23:50", "2024年3月5日 星期二 14:07". */
export function requestTime(time?: number) {
  if (!time) return '未知时间'
  const date = new Date(time)
  const clock = timeText(time).slice(11, 16)
  // Compares calendar days, not spans of time: at 00:10, a request from 23:50 is already
  // yesterday's.
  const isOn = (day: Date) => day.toDateString() === date.toDateString()
  if (isOn(new Date(now()))) return clock
  if (isOn(new Date(now() - DAY))) return `昨天 ${clock}`
  const weekday = '日一二三四五六'[date.getDay()]
  return `${date.getFullYear()}年${date.getMonth() + 1}月${date.getDate()}日 星期${weekday} ${clock}`
}
