import { now } from '@/store/now'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

/** The words for ages below a limit. `#` in them stands for the number of whole units. */
type Step = [below: number, words: string, unit?: number]

const withinADay: Step[] = [
  [MINUTE, '刚刚'],
  [HOUR, '#分钟前', MINUTE],
  [DAY, '#小时前', HOUR],
]

/** The steps of pages that also count days, up to so many. */
export const withDays = (most: number): Step[] => [...withinADay, [most * DAY, '#天前', DAY]]

/** 2026-03-07 09:05:12 */
export const timeText = (time: number) => new Date(time).toLocaleString('sv-SE')

/** Of such a text, in milliseconds; NaN for what is no time. */
export const timeOf = (text?: string | null) => new Date((text ?? '').replace(' ', 'T')).getTime()

/** 2026-03-07 */
export const fullDate = (date: Date) => date.toLocaleDateString('sv-SE')

/** 3月7日 9:05 */
export const dayAndClock = (date: Date) =>
  `${date.getMonth() + 1}月${date.getDate()}日 ${date.getHours()}:${String(date.getMinutes()).padStart(2, '0')}`

/** How long ago something was, in words; what is older than all steps shows its date. "" without a time. */
export function timeAgo(
  time: number | string | null | undefined,
  steps = withinADay,
  dateText = fullDate,
): string {
  const date = new Date(time || NaN)
  const age = Math.max(0, now() - date.getTime())
  if (Number.isNaN(age)) return ''
  const step = steps.find(([below]) => age < below)
  if (!step) return dateText(date)
  const [, words, unit = 1] = step
  return words.replace('#', String(Math.floor(age / unit)))
}
