import { type Conversation, cvk, type Message } from '@/cvk'
import { isAtServer } from './loadedMessages'

/** A stretch of a conversation, oldest first. */
export interface MessagePage {
  messages: Message[]
  /** when the message ahead of the first one was written; 0 when there is none */
  before: number
}

/** The IM client has so many of the newest messages at hand, and mostly more. */
const AT_HAND = 20

/** The newest messages, at once: as many as it takes until they are enough, or all that are at hand. */
export function newestAtHand(conversation: Conversation, isEnough: (messages: Message[]) => boolean) {
  for (let count = AT_HAND; ; count *= 2) {
    const page = cut(cvk.getMessages(conversation, 0, true, count), count)
    if (!page.before || isEnough(page.messages)) return page
  }
}

/** The messages before the given one, wherever they are; 0: the newest. */
export async function readBefore(conversation: Conversation, id: number, count: number) {
  return cut(await read(conversation, id, true, count), count)
}

export const readAfter = (conversation: Conversation, id: number, count: number) =>
  read(conversation, id, false, count)

/** Also without a network: the phone has many of them. */
const read = (conversation: Conversation, fromId: number, before: boolean, count: number) =>
  new Promise<Message[]>(
    (done, fail) => void cvk.getMessagesV2(conversation, fromId, before, count, '', done, fail),
  )

/** The first that the server has of a full page stands for what is ahead: it tells whether a long silence follows it. */
function cut(found: Message[], count: number): MessagePage {
  const saved = found.filter(isAtServer)
  if (saved.length < count) return { messages: found, before: 0 }
  return { messages: found.filter((message) => message !== saved[0]), before: saved[0].timestamp }
}
