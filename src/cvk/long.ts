import Long from 'long'
import { logAt } from '@/base/log'

export { Long }
export { numberizeLongField, stringifyLongField } from '@/base/longFields'

/** What can be read as a 64-bit whole number: decimal text, an ordinary number, two halves. */
export type LongValue = Long | number | string | { low: number; high: number; unsigned?: boolean }

export function toLong(value: LongValue | null | undefined): Long {
  if (Long.isLong(value)) return value
  switch (typeof value) {
    case 'number':
      return Long.fromNumber(value)
    case 'string':
      // most ids are short enough for an ordinary number, which reads many times faster
      return value && value.length < 16 ? Long.fromNumber(Number(value)) : Long.fromString(value)
    case 'object':
      if (typeof value?.low === 'number') return Long.fromBits(value.low, value.high, value.unsigned)
  }
  throw new TypeError('no 64-bit number')
}

export function longToString(value: LongValue | null | undefined) {
  return toLong(value).toString()
}

export function compareLong(a: LongValue | null | undefined, b: LongValue | null | undefined) {
  return toLong(a).compare(toLong(b))
}

export function isLongLike(value: unknown): value is LongValue {
  try {
    toLong(value as LongValue)
    return true
  } catch {
    return false
  }
}

export function isLongEqual(a: unknown, b: unknown) {
  return isLongLike(a) && isLongLike(b) && compareLong(a, b) === 0
}

export function isLongGreater(a: unknown, b: unknown) {
  return isLongLike(a) && isLongLike(b) && compareLong(a, b) === 1
}

/** Gives a value that an ordinary number can't hold back as it came. */
export function longToNumber<T>(value: T): number | T {
  if (isLongLike(value)) {
    const long = toLong(value)
    if (long.lessThanOrEqual(Number.MAX_SAFE_INTEGER)) return long.toNumber()
  }
  logAt('log', __AT__, String(value), 'is large than Number.MAX_SAFE_INTEGER, do nothing')
  return value
}

/** A uid in storage keys, read receipts and read lists: its two halves, each as a signed number. */
export function uidText(uid: LongValue | { low: number; high?: number }) {
  if (typeof uid !== 'object') return String(uid)
  return uid.high === undefined ? `${uid.low}` : `${uid.high}-${uid.low}`
}

/** The uid that such a text names. */
export function uidOfText(text: string) {
  const [, high, low = text] = /^(-?\d+)-(-?\d+)$/.exec(text) ?? []
  return Long.fromBits(Number(low), Number(high ?? 0))
}
