import type { Conversation } from './Conversation'
import { conversationOf } from './conversationOf'

/** Somebody has read a conversation up to a time. */
export class ReadEntry {
  userId!: string
  conversation!: Conversation
  readTime!: number

  static from(given: any): ReadEntry {
    const { userId, readDt: readTime } = given
    return Object.assign(new ReadEntry(), { userId, conversation: conversationOf(given), readTime })
  }
}
