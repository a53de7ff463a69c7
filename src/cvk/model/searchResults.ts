/*
 * Turns the IM module's search answers into results for the app, one for conversations and one for
 * groups. The static readers build an empty result and fill it field by field, which is where the
 * module's spelling ends: past them only the "match" names are used.
 */
import type { Conversation } from './Conversation'
import { conversationOf } from './conversationOf'
import { GroupInfo } from './GroupInfo'
import { Message } from './Message'
import { record } from './record'

// "marched" is how the IM module spells "matched".

export class ConversationSearchResult {
  conversation!: Conversation
  /** only when exactly one message matched */
  matchMessage?: Message
  timestamp!: number
  matchCount!: number

  static fromProtoConversationSearchResult(given: any): ConversationSearchResult {
    const result = new ConversationSearchResult()
    // If the record has both type and conversationType, the latter counts: 0 and 1 give type 1.
    result.conversation = conversationOf(given)
    result.matchCount = given.marchedCount
    // With a count of 2 the property stays undefined even if the module sent a message along. A
    // null from the reader becomes undefined too, so callers have one kind of absence to test.
    if (given.marchedCount === 1) {
      result.matchMessage = Message.fromProtoMessage(given.marchedMessage) ?? undefined
    }
    // The module may send the time as text: "5" becomes 5.
    result.timestamp = Number(given.timestamp)
    return result
  }
}

export class GroupSearchResult {
  groupInfo!: GroupInfo
  matchType!: number
  matchMembers: string[] = []

  static fromProtoGroupSearchResult(given: any): GroupSearchResult {
    const result = new GroupSearchResult()
    result.groupInfo = record(GroupInfo, given.groupInfo)
    result.matchType = given.marchedType
    // Assigning a missing list would overwrite the empty default with undefined, hence the
    // fallback.
    result.matchMembers = given.marchedMemberNames ?? []
    return result
  }
}
