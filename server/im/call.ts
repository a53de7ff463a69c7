import type { Database } from 'libsql'
import type { ConversationKey, OnlineRow, Rows } from '../../src/native/im/protocol'

/** What an operation has to work with. It runs inside one transaction; what it tells is sent after it. */
export interface Call {
  db: Database.Database
  /** the signed-in user, known by the token */
  me: string
  now: number
  /** the next change number, for the rows that this operation writes */
  v(): number
  /** Hands new rows to every window of these users. */
  tell(userIds: Iterable<string>, rows: Partial<Rows>): void
  /** Writes a notice of the server's into a conversation, as `from`, for these users. */
  notice(from: string, conversation: ConversationKey, payload: Record<string, unknown>, to?: string[]): void
  online(userIds: string[]): OnlineRow[]
}

/** Ends an operation with a numeric code; nothing of it stays. */
export class Refused extends Error {
  constructor(readonly code: number) {
    super(`refused: ${code}`)
  }
}

export type Operation = (call: Call, ...args: never[]) => unknown
