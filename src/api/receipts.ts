import { _get } from './core'

/** Somebody who has read a message. */
export interface Reader {
  userId: string
  displayName: string
  portrait: string
  /** when they first did */
  readTime: number
}

/**
 * What a phone says over the socket of the read marks. Who says it follows from the access token. Messages are
 * named by their uid texts.
 */
export type ReceiptReport =
  | { type: 'CONNECT'; token: string }
  | { type: 'HEARTBEAT'; timestamp: number }
  /** The user has read what `to` wrote to them, up to a time. */
  | { type: 'SINGLE_READ'; timestamp: string; to: string }
  /** The user has read these messages of a group, each with its author. */
  | {
      type: 'BATCH_GROUP_READ'
      timestamp: number
      messageToMap: Record<string, string>
      conversationId: string
    }

/** What a phone hears over it. */
export type ReceiptNews =
  | { type: 'HEARTBEAT' }
  /** The phone is let in; this is how things stand. */
  | ({ type: 'CONNECT'; message: string } & ReadState)
  /** `from` has read what the user wrote to them, up to a time. */
  | { type: 'SINGLE_READ'; from: string; to: string; timestamp: number }
  /** So many have read these messages of the user's. */
  | {
      type: 'BATCH_GROUP_READ'
      data: { messageIds: string[]; readCounts: number[]; userId: string; timestamp: number }
    }
  | { type: 'MESSAGE_NUM'; data: { msgId: string; num: number } }
  /** A reading of a group message has been dealt with. */
  | { type: 'ACK'; data: string }

export interface ReadState {
  /** user id to the time up to which they have read what the user wrote to them */
  reads: Record<string, number>
  /** uid text of a group message of the user's to how many have read it */
  counts: Record<string, number>
  /** From this uid on, nobody has read a message that `counts` doesn't have. */
  since: string
}

export const receipts = {
  /** Who has read a group message of the user's, the latest first. */
  async getReadUsers(uidText: string): Promise<Reader[]> {
    return (await _get<Reader[]>('/msg/read/list', { msgId: uidText })).data ?? []
  },
}
