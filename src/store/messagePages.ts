import { ConnectionStatus, type Conversation, cvk, type Message } from '@/cvk'
import { isAtServer } from './loadedMessages'
import { miscState } from './state'

/** A stretch of a conversation, oldest first. */
export interface MessagePage {
  messages: Message[]
  /** when the message ahead of the first one was written; 0 when there is none */
  before: number
  /** fewer than were asked for */
  isShort: boolean
  /** nothing is older than these */
  whole: boolean
}

export const isConnected = () => miscState.connectionStatus === ConnectionStatus.ConnectionStatusConnected

/** The IM client has so many of the newest messages at hand. */
const AT_HAND = 20

/**
 * The newest messages, at once. When there are few, the server may have more. However many are still to be sent, one
 * that the server has comes along: what others write meanwhile belongs right behind it.
 */
export function newestAtHand(conversation: Conversation): MessagePage {
  for (let count = AT_HAND; ; count *= 2) {
    const page = cut(cvk.getMessages(conversation, 0, true, count), count)
    if (page.isShort || page.messages.some(isAtServer)) return { ...page, whole: false }
  }
}

/** The messages before the given one, wherever they are; 0: the newest. */
export async function readPage(conversation: Conversation, fromId: number, count: number) {
  const found = await new Promise<Message[]>((done, fail) => {
    void cvk.getMessagesV2(conversation, fromId, true, count, '', done, fail)
  })
  return cut(found, count)
}

/** The first of a full page stands for what is ahead: it tells whether the second one follows a long silence. */
function cut(found: Message[], count: number): MessagePage {
  const isShort = found.length < count
  const whole = isShort && isConnected()
  return isShort
    ? { messages: found, before: 0, isShort, whole }
    : { messages: found.slice(1), before: found[0].timestamp, isShort, whole }
}
