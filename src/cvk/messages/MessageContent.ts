import { logAt } from '@/base/log'
import { MessagePayload, type ReceivedPayload } from '../model/MessagePayload'
import type { Message } from '../model/Message'

/** What a message says. Every kind can be made without arguments and then decoded. */
export class MessageContent {
  type: number
  mentionedType: number
  mentionedTargets: string[]
  extra?: string
  pushContent?: string

  constructor(type = 0, mentionedType = 0, mentionedTargets: string[] = []) {
    this.type = type
    this.mentionedType = mentionedType
    this.mentionedTargets = mentionedTargets
  }

  /** One line that stands for the message in lists, quotes and notifications. */
  digest(_message: Message): string {
    return '...digest...'
  }

  /** The address of a small picture that stands for the message in place of its digest; empty without one. */
  picture() {
    return ''
  }

  encode(): MessagePayload {
    const payload = new MessagePayload()
    payload.type = this.type
    payload.mentionedType = this.mentionedType
    payload.mentionedTargets = this.mentionedTargets
    payload.extra = this.extra
    return payload
  }

  decode(payload: ReceivedPayload) {
    this.type = payload.type ?? this.type
    this.mentionedType = payload.mentionedType ?? 0
    this.mentionedTargets = payload.mentionedTarget ?? payload.mentionedTargets ?? []
    this.extra = payload.extra
    this.pushContent = payload.pushContent
  }
}

/** Shown as a line of the conversation, not as something that a person said. */
export class NotificationMessageContent extends MessageContent {
  /** The signed-in user caused it; set after decoding. */
  fromSelf = false

  digest(message: Message) {
    try {
      return this.formatNotification(message)
    } catch (error) {
      logAt('log', __AT__, 'disgest', error)
      return ''
    }
  }

  formatNotification(_message: Message): string {
    return '..nofication..'
  }
}
