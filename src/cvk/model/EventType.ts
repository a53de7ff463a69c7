/*
 * Names the client's events and ties each name to the values that its listeners get. `EventType`
 * holds the strings at run time; `ClientEvents` uses them as keys for tuples of arguments, and
 * `ClientListeners` derives the handlers' signatures from these. The constants must stay
 * `readonly` with literal values, since an interface accepts only such types as computed keys. A
 * new event needs an entry in both `EventType` and `ClientEvents`.
 */
import type { Long } from '../long'
import type { ChannelInfo } from './ChannelInfo'
import type { ConversationInfo } from './ConversationInfo'
import type { FriendRequest } from './FriendRequest'
import type { GroupInfo } from './GroupInfo'
import type { GroupMember } from './GroupMember'
import type { Message } from './Message'
import type { ReadEntry } from './ReadEntry'
import type { UserInfo } from './UserInfo'
import type { UserOnlineState } from './UserOnlineState'

/** The events of the client's emitter. */
export class EventType {
  /** stored, about to be sent */
  static readonly SendMessage = 'sendMsg'
  static readonly ReceiveMessage = 'receiveMsg'
  /**
   * Not to be confused with `ReceiveMessage`: this one carries a map of times, the other a
   * message.
   */
  static readonly MessageReceived = 'msgReceived'
  static readonly MessageRead = 'msgRead'
  static readonly RecallMessage = 'recallMsg'
  /** on the server */
  static readonly MessageDeleted = 'msgDeleted'
  /** on this phone */
  static readonly DeleteMessage = 'deleteMsg'
  /** sent, failed, uploaded or changed */
  static readonly MessageStatusUpdate = 'msgStatusUpdate'
  static readonly ConnectionStatusChanged = 'connectionStatusChanged'
  static readonly ConnectToServer = 'connectToServer'
  static readonly UserInfosUpdate = 'userInfosUpdate'
  static readonly ChannelInfosUpdate = 'channelInfosUpdate'
  static readonly GroupInfosUpdate = 'groupInfosUpdate'
  static readonly FriendListUpdate = 'friendListUpdate'
  static readonly FriendRequestUpdate = 'friendRequestUpdate'
  static readonly ConversationInfoUpdate = 'conversationInfoUpdate'
  static readonly SettingUpdate = 'settingUpdate'
  static readonly GroupMembersUpdate = 'groupMembersUpdate'
  static readonly ConferenceEvent = 'conferenceEvent'
  static readonly UserOnlineEvent = 'onlineEvent'
  static readonly SecretChatStartBurn = 'secretChatStartBurn'
  static readonly SecretChatMessageBurned = 'secretChatMessageBurned'
  static readonly SecretChatStateChange = 'secretChatStateChange'
}

/** What each event carries. */
export interface ClientEvents {
  [EventType.SendMessage]: [message: Message]
  [EventType.ReceiveMessage]: [message: Message, batchHasMore: boolean]
  [EventType.MessageReceived]: [times: Map<string, number>]
  [EventType.MessageRead]: [reads: ReadEntry[]]
  [EventType.RecallMessage]: [operatorId: string, messageUid: Long]
  /**
   * Carries the server's uid, a `Long`, whereas `DeleteMessage` carries the local id, a plain
   * number. The two can't stand in for each other.
   */
  [EventType.MessageDeleted]: [messageUid: Long]
  [EventType.DeleteMessage]: [messageId: number]
  /**
   * `failure` may be absent, so a listener can't count on a code.
   */
  [EventType.MessageStatusUpdate]: [message: Message, failure?: number]
  [EventType.ConnectionStatusChanged]: [status: number]
  [EventType.ConnectToServer]: [server: string]
  [EventType.UserInfosUpdate]: [users: UserInfo[]]
  [EventType.ChannelInfosUpdate]: [channels: ChannelInfo[]]
  [EventType.GroupInfosUpdate]: [groups: GroupInfo[]]
  /**
   * Only ids: a listener that needs names or portraits has to look them up.
   */
  [EventType.FriendListUpdate]: [userIds: string[]]
  /** the new incoming ones */
  [EventType.FriendRequestUpdate]: [requests: FriendRequest[]]
  [EventType.ConversationInfoUpdate]: [info: ConversationInfo]
  /**
   * Carries nothing, so a listener has to read the settings itself.
   */
  [EventType.SettingUpdate]: []
  [EventType.GroupMembersUpdate]: [groupId: string, members: GroupMember[]]
  /** as the module tells it */
  [EventType.ConferenceEvent]: [event: any]
  [EventType.UserOnlineEvent]: [states: UserOnlineState[]]
  /**
   * For the secret chat events neither the number nor the types of the values are fixed; a
   * listener must check each value before using it.
   */
  [EventType.SecretChatStartBurn]: unknown[]
  [EventType.SecretChatMessageBurned]: unknown[]
  [EventType.SecretChatStateChange]: unknown[]
}

/**
 * Every listener is optional, so an object may handle just a few events. For example, `recallMsg`
 * takes `(operatorId: string, messageUid: Long) => void`.
 */
export type ClientListeners = { [Name in keyof ClientEvents]?: (...values: ClientEvents[Name]) => void }
