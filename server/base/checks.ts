/** What came from outside isn't what was asked for. */
export class Malformed extends Error {}

/** Gives a value from outside in the form that the code expects, or throws `Malformed`. */
export type Check<T> = (value: unknown) => T

export const text: Check<string> = (value) => {
  if (typeof value === 'string') return value
  if (value === undefined || value === null) return ''
  if (typeof value === 'number') return String(value)
  throw new Malformed()
}

export const whole: Check<number> = (value) => {
  const number = Number(value ?? 0)
  if (Number.isSafeInteger(number)) return number
  throw new Malformed()
}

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

/** Each id once, in the order given. */
export const ids: Check<string[]> = (value) => [...new Set(listOf(text)(value))].filter(Boolean)
