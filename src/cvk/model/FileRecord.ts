/*
 * Turns a file entry as given into a `FileRecord`, with its conversation as an object and its uid
 * as a `Long`.
 */
import type Long from 'long'
import { toLong } from '../long'
import type { Conversation } from './Conversation'
import { conversationOf } from './conversationOf'

/** A file that was sent in a conversation. */
export class FileRecord {
  userId!: string
  conversation!: Conversation
  messageUid!: Long
  name!: string
  url!: string
  size!: number
  downloadCount!: number
  timestamp!: number

  static from(given: any): FileRecord {
    // Fields are picked by name, so whatever else the given object holds stays off the record.
    const { userId, name, url, size, downloadCount, timestamp } = given
    return Object.assign(new FileRecord(), {
      userId,
      conversation: conversationOf(given),
      messageUid: toLong(given.messageUid),
      name,
      url,
      size,
      downloadCount,
      timestamp,
    })
  }
}
