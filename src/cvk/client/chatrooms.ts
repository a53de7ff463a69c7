import { session } from '@/base/session'
import { proto } from '../proto'
import type { Failed, Succeeded } from '../proto/ask'

/** How many parts of the app are in a chatroom, by its id. */
const visits = new Map<string, number>()
session.attach({ end: () => visits.clear() })

/** A meeting and the chat page can be in the same room: the last one to go quits it. */
export const chatrooms = {
  joinChatroom(chatroomId: string, success?: Succeeded, failure?: Failed) {
    visits.set(chatroomId, (visits.get(chatroomId) ?? 0) + 1)
    return proto.joinChatroom(chatroomId, success, failure)
  },

  async quitChatroom(chatroomId: string, success?: Succeeded, failure?: Failed) {
    const left = (visits.get(chatroomId) ?? 1) - 1
    visits.set(chatroomId, left)
    if (left > 0) return success?.()
    visits.delete(chatroomId)
    return proto.quitChatroom(chatroomId, success, failure)
  },
}
