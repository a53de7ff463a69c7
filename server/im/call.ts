import type { Database } from 'libsql'
import type { ConversationKey, News, OnlineRow, Payload } from '../../src/native/im/protocol'

/** What an operation has to work with. It runs inside one transaction; what it tells is sent after it. */
export interface Call {
  db: Database
  /** the signed-in user, known by the token */
  me: string
  now: number
  /** the key under which a client sent the operation; 0 for the server's own */
  key: number
  /** the next change number, for the rows that this operation writes */
  v(): number
  /** Hands new rows to every window of these users, the acting one included, before the answer. */
  tell(userIds: Iterable<string>, news: Partial<Told>): void
  /** Hands the row of a conversation to its owner's windows. */
  tellConversation(id: number): void
  /** Has the acting user's other phones look at a conversation again. */
  tellElsewhere(conversation: ConversationKey): void
  /** Writes a message. Whether it is kept and counted follows from its type. */
  post(letter: Letter): Posted
  /** Writes a notice of the server's: to the users named, or else to all who are in the conversation. */
  notice(from: string, conversation: ConversationKey, payload: Payload, to?: Iterable<string>): void
  /** Puts a conversation onto these users' lists, as if something had just happened in it. */
  list(userIds: Iterable<string>, conversation: ConversationKey): void
  /** Takes a conversation off these users' lists. Its messages stay. */
  unlist(userIds: Iterable<string>, conversation: ConversationKey): void
  online(userIds: Iterable<string>): OnlineRow[]
  /** Whether a phone of the user has been told of the message, or may have been. */
  hasHeard(userId: string, uid: number): boolean
  /** who hears of a user's online state besides the friends: watched user id → watching user ids */
  watchers: Map<string, Set<string>>
  /** of chatrooms that not everybody may enter, by their ids */
  doors: Map<string, Door>
  /** users that the server plays: what hears them */
  robots: Map<string, Robot>
}

/** Hears what somebody has written. */
export type Robot = (from: string, payload: Payload) => unknown

export interface Door {
  title: string
  admits(userId: string): boolean
  /** Hears what is said behind it. */
  hears?: Robot
}

export type Told = Omit<News, 't' | 'now' | 'newest' | 'done'>

export interface Letter {
  from: string
  /** as its author sees it */
  conversation: ConversationKey
  payload: Payload
  /** the key under which a client sent it */
  key?: number
  to?: Iterable<string>
  timestamp?: number
}

/** The uid is 0 for what is only passed on. */
export interface Posted {
  uid: number
  timestamp: number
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
