/** What came from outside isn't what was asked for. The text is for the user. */
export class Malformed extends Error {
  constructor(message = '请求的内容有误') {
    super(message)
  }
}

/** Gives a value from outside in the form that the code expects, or throws `Malformed`. */
export type Check<T> = (value: unknown) => T

export const text: Check<string> = (value) => {
  if (typeof value === 'string') return value
  if (value === undefined || value === null) return ''
  if (typeof value === 'number') return String(value)
  throw new Malformed()
}

/** A text of so many characters at most. An emoji is one, as in the pages' fields, though browsers may count it as two. */
export const upTo =
  (most: number): Check<string> =>
  (value) => {
    const given = text(value)
    if (given.length > most && [...given.substring(0, 2 * most + 1)].length > most)
      throw new Malformed(`内容太长，最多 ${most} 个字`)
    return given
  }

const unseen = /[\p{White_Space}\p{Default_Ignorable_Code_Point}\p{Cc}\p{Cf}\p{Cs}\p{M}\u2800]/gu
/** Whoever was called so would be taken for the app's own. */
const reserved = ['文件传输助手', '已注销用户']

/** A name that one can see, of so many characters at most. */
export const name =
  (most: number): Check<string> =>
  (value) => {
    const given = upTo(most)(value)
    const seen = given.normalize('NFKC').replace(unseen, '')
    if (!seen) throw new Malformed('名称不能为空')
    if (reserved.includes(seen)) throw new Malformed('这个名称不能使用')
    return given
  }

export const whole: Check<number> = (value) => {
  // An object may be so made that it can't be turned into a number.
  const number = typeof value === 'object' && value ? NaN : Number(value ?? 0)
  if (Number.isSafeInteger(number)) return number
  throw new Malformed()
}

/** A position or a distance. NaN for what is none: callers have their own words for that. */
export const decimal: Check<number> = (value) =>
  typeof value === 'number' || (typeof value === 'string' && value.trim()) ? Number(value) : NaN

/** Requests that carry texts alone say it as one. */
export const flag: Check<boolean> = (value) =>
  value === true || value === 1 || value === '1' || value === 'true'

/** How many of something are wanted. */
export const count: Check<number> = (value) => Math.min(Math.max(whole(value), 0), 500)

/** A list of what `check` lets through. */
export const listOf =
  <T>(check: Check<T>): Check<T[]> =>
  (value) => {
    if (!Array.isArray(value)) throw new Malformed()
    return value.map(check)
  }

/** Nobody has to do with more people, groups or messages at once. */
const MOST_IDS = 10_000

/** Each id once, in the order given. */
export const ids: Check<string[]> = (value) => {
  if (Array.isArray(value) && value.length > MOST_IDS) throw new Malformed()
  return [...new Set(listOf(text)(value))].filter(Boolean)
}

/** The fields of a record from outside, each checked; others are left out. */
export function checked<T extends Record<string, unknown>>(
  checks: { [Name in keyof T]: Check<T[Name]> },
  sent: unknown,
): T {
  const given = Object(sent)
  return Object.fromEntries(Object.entries(checks).map(([name, check]) => [name, check(given[name])])) as T
}
