import type { ConversationKey } from '../../src/native/im/protocol'
import { type Check, Malformed, text, upTo, whole } from '../base/checks'
import type { Act } from './act'

/** An operation whose arguments come from a client: each is checked before the operation sees it. */
export function operation<T extends unknown[], R>(
  checks: [...{ [K in keyof T]: Check<T[K]> }],
  work: (act: Act, ...args: T) => R,
): (act: Act, ...args: T) => R {
  return (act, ...args) => work(act, ...(checks.map((check, i) => check(args[i])) as T))
}

/** The text from which a phone has made the one that it writes, if it says so. */
export const before: Check<string | undefined> = (value) => (value === undefined ? undefined : text(value))

/** The id of something that may still come into being. */
export const id = upTo(64)

export const conversation: Check<ConversationKey> = (value) => {
  const { type, target, line } = (value ?? {}) as Partial<ConversationKey>
  if (!target || ![0, 1, 2].includes(whole(line))) throw new Malformed()
  return { type: whole(type), target: id(target), line: whole(line) }
}
