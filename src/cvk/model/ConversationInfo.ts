/*
 * Turns the IM client's conversation entries into `ConversationInfo` objects and says how the list
 * names and pictures them. The converter lays the given fields over a record and then sets those
 * that need conversion. `portrait` and `title` ask `lookUps` at each call and store nothing, while
 * `equals` compares two states of an entry.
 */
import { isLongEqual } from '../long'
import { lookUps } from '../lookUps'
import { Conversation } from './Conversation'
import { conversationOf } from './conversationOf'
import { ConversationType } from './ConversationType'
import { Message } from './Message'
import { record } from './record'

export class UnreadCount {
  unread = 0
  unreadMention = 0
  unreadMentionAll = 0
}

/** A conversation as the conversation list shows it. */
export class ConversationInfo {
  conversation = new Conversation()
  lastMessage: Message | null = null
  /** time of the last activity */
  timestamp = 0
  draft = ''
  unreadCount = new UnreadCount()
  /** pinned when greater than 0 */
  top = 0
  isSilent = false
  /** the user has deleted all messages up to this uid */
  clearedUid = 0

  static protoConversationToConversationInfo({ isTop, ...given }: any): ConversationInfo {
    // The fields listed here win over those that `record` took from `given`. `isTop` is taken out
    // beforehand and arrives as `top`; `lastMessage` becomes null when `Message.fromProtoMessage`
    // drops it.
    return Object.assign(record(ConversationInfo, given), {
      top: isTop ?? 0,
      conversation: conversationOf(given),
      lastMessage: Message.fromProtoMessage(given.lastMessage),
      timestamp: given.timestamp || 0,
    })
  }

  /**
   * Two missing entries don't count as equal. The last message is compared by its local id alone,
   * and `top`, `isSilent` and `clearedUid` aren't compared.
   */
  static equals(a?: ConversationInfo | null, b?: ConversationInfo | null) {
    if (!a || !b) return false
    return (
      a.conversation.equal(b.conversation) &&
      a.unreadCount.unread === b.unreadCount.unread &&
      a.unreadCount.unreadMention === b.unreadCount.unreadMention &&
      a.unreadCount.unreadMentionAll === b.unreadCount.unreadMentionAll &&
      a.lastMessage?.messageId === b.lastMessage?.messageId &&
      isLongEqual(a.timestamp, b.timestamp) &&
      a.draft === b.draft
    )
  }

  portrait() {
    const { type, target } = this.conversation
    if (type === ConversationType.Single) return lookUps.user(target).portrait
    if (type === ConversationType.Group) return lookUps.group(target).portrait
    return ''
  }

  /**
   * Types other than single and group chats show the bare target.
   */
  title() {
    const { type, target } = this.conversation
    if (type === ConversationType.Single) return lookUps.userName(target)
    if (type === ConversationType.Group) return lookUps.group(target).name
    return target
  }
}
