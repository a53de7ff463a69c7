/** The events of the client's emitter, and what each carries. */
export class EventType {
  /** (Message) stored, about to be sent */
  static readonly SendMessage = 'sendMsg'
  /** (Message, whether the batch has more) */
  static readonly ReceiveMessage = 'receiveMsg'
  /** (Map from user id to time) */
  static readonly MessageReceived = 'msgReceived'
  /** (ReadEntry[]) */
  static readonly MessageRead = 'msgRead'
  /** (operator's user id, message uid) */
  static readonly RecallMessage = 'recallMsg'
  /** (message uid) deleted on the server */
  static readonly MessageDeleted = 'msgDeleted'
  /** (message id) deleted on this phone */
  static readonly DeleteMessage = 'deleteMsg'
  /** (Message) sent, failed, uploaded or changed */
  static readonly MessageStatusUpdate = 'msgStatusUpdate'
  /** (ConnectionStatus) */
  static readonly ConnectionStatusChanged = 'connectionStatusChanged'
  /** (server) */
  static readonly ConnectToServer = 'connectToServer'
  /** (UserInfo[]) */
  static readonly UserInfosUpdate = 'userInfosUpdate'
  /** (ChannelInfo[]) */
  static readonly ChannelInfosUpdate = 'channelInfosUpdate'
  /** (GroupInfo[]) */
  static readonly GroupInfosUpdate = 'groupInfosUpdate'
  /** (user ids) */
  static readonly FriendListUpdate = 'friendListUpdate'
  /** (the new incoming requests) */
  static readonly FriendRequestUpdate = 'friendRequestUpdate'
  /** (ConversationInfo) */
  static readonly ConversationInfoUpdate = 'conversationInfoUpdate'
  static readonly SettingUpdate = 'settingUpdate'
  /** (group id, GroupMember[]) */
  static readonly GroupMembersUpdate = 'groupMembersUpdate'
  /** (what the module tells) */
  static readonly ConferenceEvent = 'conferenceEvent'
  /** (UserOnlineState[]) */
  static readonly UserOnlineEvent = 'onlineEvent'
  static readonly SecretChatStartBurn = 'secretChatStartBurn'
  static readonly SecretChatMessageBurned = 'secretChatMessageBurned'
  static readonly SecretChatStateChange = 'secretChatStateChange'
}
