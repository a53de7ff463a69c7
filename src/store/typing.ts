import { session } from '@/base/session'
import type { Message } from '@/cvk'
import { senderOf } from './messages'
import { conversationState } from './state'

const SHOWN_FOR = 3000

let timer: ReturnType<typeof setTimeout> | undefined

/** Tells that the sender is typing in the open conversation, until nothing has been heard of it for a while. */
export function showTyping(notice: Message) {
  clearTimeout(timer)
  timer = setTimeout(stopTyping, SHOWN_FOR)
  conversationState.inputtingUser = senderOf(notice)
}

export function stopTyping() {
  clearTimeout(timer)
  conversationState.inputtingUser = null
}

session.attach({ end: stopTyping })
