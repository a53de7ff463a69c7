import type {
  ChannelInfo,
  ChatroomInfo,
  Conversation,
  ConversationInfo,
  ConversationSearchResult,
  FriendRequest,
  GroupInfo,
  Message,
  UserInfo,
} from '@/cvk'

/** A user as lists and rows show them. */
export interface Person extends UserInfo {
  /** in a group the name used there */
  _displayName: string
  /** in lists the index letter, "a" to "z" or "#"; a section's own name for starred friends, owners and managers */
  _category: string
}

export interface Member extends Person {
  identityName: string
  isMyFriend: boolean
  /** 2 owner, 1 manager, 0 other */
  type: number
}

export type ChatTarget = (UserInfo | GroupInfo | ChannelInfo | ChatroomInfo) & {
  _displayName: string
  _isFav?: boolean
}

export interface ListedConversation extends ConversationInfo {
  lastMessage: ListedMessage | null
  conversation: Conversation & { _target: ChatTarget }
  /** unread messages and mentions together */
  _unread: number
}

export interface ListedMessage extends Message {
  _from: Person
  /** more than five minutes lie between this message and the one before */
  _showTime: boolean
  /** came with a page of older messages */
  _isNewlyLoaded?: boolean
}

export interface ListedFriendRequest extends FriendRequest {
  _target: Person
}

export interface Transfer {
  messageId: number
  progress: number
  total: number
  receivedBytes?: number
  totalBytes?: number
}

export interface FoundGroup extends GroupInfo {
  /** those whose names hold the word */
  _members: string[]
}

export interface FoundConversation extends ConversationSearchResult {
  _conversationInfo: ListedConversation
}
