import type { ReceivedPayload, MessagePayload } from '../model/MessagePayload'
import { MessageContent } from './MessageContent'
import { MessageContentType } from './contentTypes'

/** Stands for what can't be read, and passes the payload on unchanged when it is forwarded. */
export class UnknownMessageContent extends MessageContent {
  constructor(public originalPayload?: ReceivedPayload) {
    super(MessageContentType.Unknown)
  }

  override digest() {
    return '未知类型消息'
  }

  override encode() {
    return (this.originalPayload as MessagePayload) ?? super.encode()
  }

  override decode(payload: ReceivedPayload) {
    this.originalPayload = payload
  }
}

/** Stands for a registered kind that this app doesn't show. */
export class UnsupportMessageContent extends MessageContent {
  override digest() {
    return `尚不支持该类型消息, 请手机查看 : ${this.type}`
  }
}
