import { ConversationType } from './ConversationType'

/** The key of a chat: `target` is the peer's id, or that of the group, chatroom or channel. */
export class Conversation {
  type: ConversationType
  conversationType: ConversationType
  target: string
  line: number

  constructor(type: ConversationType = ConversationType.Single, target = '', line = 0) {
    this.type = type
    this.conversationType = type
    this.target = target
    this.line = line
  }

  equal(other?: Pick<Conversation, 'type' | 'target' | 'line'> | null) {
    return !!other && this.type === other.type && this.target === other.target && this.line === other.line
  }
}
