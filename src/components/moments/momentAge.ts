import { timeAgo, withDays } from '@/components/timeAgo'

const HOUR = 3600_000

/** How long ago somebody posted or commented. */
export const momentAge = (time: string) =>
  timeAgo(time, [
    [30_000, '刚刚'],
    [60_000, '1分钟内'],
    [HOUR, '#分钟前', 60_000],
    [23 * HOUR, '#小时前', HOUR],
    [24 * HOUR, '今天'],
    [48 * HOUR, '昨天'],
    [72 * HOUR, '前天'],
    ...withDays(30).slice(-1),
  ])
