import type { Database } from 'libsql'
import type { ConversationKey, OnlineRow, Payload, Rows } from '../../src/native/im/protocol'

/** What an operation has to work with. It runs inside one transaction; what it tells is sent after it. */
export interface Call {
  db: Database
  /** the signed-in user, known by the token */
  me: string
  now: number
  /** the next change number, for the rows that this operation writes */
  v(): number
  /** Hands new rows to every window of these users, the acting one included, before the answer. */
  tell(userIds: Iterable<string>, rows: Partial<Rows>): void
  /**
   * Writes a notice of the server's into a conversation, as `from`, for the users named or else for all who are
   * in it. Whether it is kept follows from its type.
   */
  notice(from: string, conversation: ConversationKey, payload: Payload, to?: Iterable<string>): void
  /** Puts a conversation onto these users' lists, as if something had just happened in it. */
  list(userIds: Iterable<string>, conversation: ConversationKey): void
  /** Takes a conversation off these users' lists. Its messages stay. */
  unlist(userIds: Iterable<string>, conversation: ConversationKey): void
  online(userIds: Iterable<string>): OnlineRow[]
  /** who hears of a user's online state besides the friends: watched user id → watching user ids */
  watchers: Map<string, Set<string>>
}

/** Ends an operation with a numeric code; nothing of it stays. */
export class Refused extends Error {
  constructor(readonly code: number) {
    super(`refused: ${code}`)
  }
}

/**
 * What it changes carries a number from `call.v()`; that is how the server knows that the answer must be kept
 * for a repeat.
 */
export type Operation = (call: Call, ...args: never[]) => unknown
