import type { ConversationKey } from '../../src/native/im/protocol'
import { Refused, type Call, type Operation } from './call'
import { codes } from './codes'

type Check<T> = (value: unknown) => T

/** An operation whose arguments come from a client: each is checked before the operation sees it. */
export function operation<T extends unknown[]>(
  checks: [...{ [K in keyof T]: Check<T[K]> }],
  work: (call: Call, ...args: T) => unknown,
): Operation {
  return (call: Call, ...args: unknown[]) => work(call, ...(checks.map((check, i) => check(args[i])) as T))
}

export const text: Check<string> = (value) => {
  if (typeof value === 'string') return value
  if (value === undefined || value === null) return ''
  if (typeof value === 'number') return String(value)
  throw new Refused(codes.malformed)
}

export const whole: Check<number> = (value) => {
  const number = Number(value ?? 0)
  if (Number.isSafeInteger(number)) return number
  throw new Refused(codes.malformed)
}

export const flag: Check<boolean> = (value) => value === true || value === 1

/** How many of something are wanted. */
export const count: Check<number> = (value) => Math.min(Math.max(whole(value), 0), 500)

/** Each id once, in the order given. */
export const ids: Check<string[]> = (value) => {
  if (!Array.isArray(value)) throw new Refused(codes.malformed)
  return [...new Set(value.map(text))].filter(Boolean)
}

export const conversation: Check<ConversationKey> = (value) => {
  const { type, target, line } = (value ?? {}) as Partial<ConversationKey>
  if (!target) throw new Refused(codes.malformed)
  return { type: whole(type), target: text(target), line: whole(line) }
}

export const numbers: Check<number[]> = (value) => {
  if (!Array.isArray(value)) throw new Refused(codes.malformed)
  return value.map(whole)
}
