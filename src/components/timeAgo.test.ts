import { expect, it, vi } from 'vitest'
import { dayAndClock, timeAgo, withDays } from './timeAgo'

const now = new Date(2026, 2, 9, 12, 0).getTime()
const SECOND = 1000
const DAY = 24 * 3600 * SECOND

it.each([
  [-5 * SECOND, '刚刚', '刚刚'],
  [59 * SECOND, '刚刚', '刚刚'],
  [90 * SECOND, '1分钟前', '1分钟前'],
  [125 * 60 * SECOND, '2小时前', '2小时前'],
  [DAY, '3月8日 12:00', '1天前'],
  [7 * DAY, '3月2日 12:00', '2026-03-02'],
])('%i ms ago', (age, short, long) => {
  vi.useFakeTimers({ now })
  expect(timeAgo(now - age, undefined, dayAndClock)).toBe(short)
  expect(timeAgo(now - age, withDays(7))).toBe(long)
})

it.each([null, undefined, 0, '', 'soon'])('%s is no time', (time) => expect(timeAgo(time)).toBe(''))
