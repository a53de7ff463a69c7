/**
 * Every operation of the IM module: its arguments by name, in order, and the form of its answer.
 *
 * An operation with the arguments `success` and `failure` answers through these callbacks, any other one at
 * once; the searches for messages give a promise, as they ask the server. Records and lists cross as JSON text
 * (`=> json`), an unknown one as an empty text; other answers cross as they are. `coding.ts` does this for both
 * sides, by the names of the arguments.
 */
const supported = {
  initProto: '',
  registerMessageFlag: 'contentType flag',
  connect: 'host userId token',
  disconnect: 'disablePush clearSession',
  getConnectionStatus: '',
  getClientId: '',
  getUserId: '',
  getServerDeltaTime: '',
  setDeviceToken: 'pushType token',
  isReceiptEnabled: '',
  isUserReceiptEnabled: '',
  isSupportBigFilesUpload: '',
  notify: 'title text',
  chooseFile: 'kind success failure => json',
  getAuthCode: 'appId appType host success failure',
  configApplication: 'appId appType timestamp nonce signature success failure',

  sendMessage: 'conversation payload toUsers expireDuration prepared progress success failure',
  uploadMedia: 'fileName data mediaType success failure progress',
  recall: 'uid success failure',
  deleteRemoteMessage: 'uid success failure',
  deleteMessage: 'messageId',
  clearMessages: 'conversation',
  clearMessagesByTime: 'conversation time',
  getMessage: 'messageId => json',
  getMessageByUid: 'uid => json',
  getMessages: 'conversation contentTypes fromIndex before count withUser => json',
  getMessagesV2: 'conversation fromIndex before count withUser success failure => json',
  getMessagesByTimestampV2: 'conversation contentTypes time before count withUser success failure => json',
  getRemoteMessages: 'conversation beforeUid count success failure contentTypes => json',
  getRemoteMessage: 'uid success failure => json',
  searchMessage: 'conversation keyword withUser => json',
  searchMessageByTypes: 'conversation keyword contentTypes before count offset withUser => json',
  getConversationFiles: 'conversation userId beforeUid count success failure => json',
  getMyFiles: 'beforeUid count success failure => json',
  searchFiles: 'keyword conversation userId beforeUid count success failure => json',

  getConversationInfos: 'types lines => json',
  getConversationInfo: 'conversation => json',
  searchConversation: 'keyword types lines => json',
  getConversationRead: 'conversation => json',
  removeConversation: 'conversation clearMessages',
  setConversationTop: 'conversation top success failure',
  setConversationSlient: 'conversation silent success failure',
  setConversationDraft: 'conversation draft known',
  setConversationTimestamp: 'conversation timestamp',
  clearUnreadStatus: 'conversation',
  clearAllUnreadStatus: '',
  setLastReceivedMessageUnRead: 'conversation uid timestamp',

  getUserInfo: 'userId refresh groupId => json',
  getUserInfos: 'userIds groupId => json',
  getUserInfoEx: 'userId refresh success failure => json',
  searchUser: 'keyword searchType page success failure => json',
  modifyMyInfo: 'type value success failure',
  getUserSetting: 'scope key',
  getUserSettings: 'scope => json',
  setUserSetting: 'scope key value success failure',
  watchOnlineState: 'conversationType targets duration success failure => json',
  unwatchOnlineState: 'conversationType targets success failure',

  getMyFriendList: 'refresh => json',
  isMyFriend: 'userId',
  getFriendAlias: 'userId',
  setFriendAlias: 'userId alias success failure',
  deleteFriend: 'userId success failure',
  sendFriendRequest: 'userId reason extra success failure',
  handleFriendRequest: 'userId accept success failure extra',
  getIncommingFriendRequest: '=> json',
  getOutgoingFriendRequest: '=> json',
  getUnreadFriendRequestStatus: '',
  clearUnreadFriendRequestStatus: '',
  isBlackListed: 'userId',
  setBlackList: 'userId blocked success failure',
  getFavUsers: '=> json',

  createGroup: 'groupId type name portrait extra memberIds memberExtra lines notice success failure',
  getGroupInfo: 'groupId refresh => json',
  getGroupInfos: 'groupIds refresh => json',
  searchGroups: 'keyword => json',
  isFavGroup: 'groupId',
  setFavGroup: 'groupId favourite success failure',
  getGroupMember: 'groupId memberId => json',
  getGroupMembers: 'groupId refresh most => json',
  getGroupMembersByType: 'groupId memberType => json',
  getGroupMembersEx: 'groupId refresh success failure => json',
  addMembers: 'groupId memberIds extra lines notice success failure',
  kickoffMembers: 'groupId memberIds lines notice success failure',
  quitGroup: 'groupId lines notice success failure',
  dismissGroup: 'groupId lines notice success failure',
  modifyGroupInfo: 'groupId type value lines notice success failure',
  modifyGroupMemberExtra: 'groupId memberId extra lines notice success failure',
  setGroupManager: 'groupId set memberIds lines notice success failure',
  transferGroup: 'groupId owner lines notice success failure',

  getChannelInfo: 'channelId refresh => json',
  getListenedChannels: '=> json',
  listenChannel: 'channelId listen success failure',
  joinChatroom: 'chatroomId success failure',
  quitChatroom: 'chatroomId success failure',
  getChatroomInfo: 'chatroomId updateTime success failure => json',
} as const

/** Nothing in the app calls these. The module refuses them as not supported. */
const unsupported = {
  setBackupAddressStrategy: 'strategy',
  setBackupAddress: 'host port',
  setUserAgent: 'userAgent',
  addHttpHeader: 'name value',
  setProxyInfo: 'host ip port userName password',
  useSM4: '',
  clearAllNotification: '',
  isGlobalDisableSyncDraft: '',
  isEnableUserOnlineState: '',
  isCommercialServer: '',
  sendConferenceRequest: 'sessionId roomId request data success failure advanced',

  getUploadMediaUrl: 'fileName mediaType contentType success failure',
  getAuthorizedMediaUrl: 'uid mediaType mediaPath success failure',
  updateRemoteMessageContent: 'uid payload distribute updateLocal success failure',
  insertMessage: 'conversation from payload status notify toUsers serverTime',
  updateMessage: 'messageId payload',
  updateMessageStatus: 'messageId status',
  setMediaMessagePlayed: 'messageId',
  setMessageLocalExtra: 'messageId extra',
  getMessagesEx: 'types lines contentTypes fromIndex before count withUser => json',
  getMessagesExV2: 'types lines contentTypes fromIndex before count withUser success failure => json',
  getMessagesEx2V2: 'types lines statuses fromIndex before count withUser success failure => json',
  getUserMessages: 'userId conversation contentTypes fromIndex before count => json',
  getUserMessagesV2: 'userId conversation fromIndex before count success failure => json',
  getUserMessagesEx: 'userId types lines contentTypes fromIndex before count => json',
  getUserMessagesExV2: 'userId types lines contentTypes fromIndex before count success failure => json',
  searchMessageEx: 'conversation keyword before count offset withUser => json',
  searchMessageEx2: 'types lines contentTypes keyword fromIndex before count => json',
  searchMessageByTypesAndTimes:
    'conversation keyword contentTypes startTime endTime before count offset withUser => json',
  deleteFileRecord: 'uid success failure',
  searchMyFiles: 'keyword beforeUid count success failure => json',

  getUnreadCount: 'types lines => json',
  getConversationUnreadCount: 'conversation => json',
  getConversationFirstUnreadMessageId: 'conversation',
  clearRemoteConversationMessages: 'conversation success failure',

  searchFriends: 'keyword => json',
  getFriendList: 'refresh => json',
  getFriendRequest: 'userId direction => json',
  loadFriendRequestFromRemote: '',
  getBlackList: '=> json',
  isFavUser: 'userId',
  setFavUser: 'userId favourite success failure',
  isGlobalSlient: '',
  setGlobalSlient: 'silent success failure',
  isHiddenNotificationDetail: '',
  setHiddenNotificationDetail: 'hidden success failure',
  setUserReceiptEnable: 'enabled success failure',

  allowGroupMember: 'groupId set memberIds lines notice success failure',
  muteGroupMember: 'groupId set memberIds lines notice success failure',
  getGroupInfoEx: 'groupId refresh success failure => json',
  quitGroupEx: 'groupId keepMessages lines notice success failure',
  modifyGroupAlias: 'groupId alias lines notice success failure',
  modifyGroupMemberAlias: 'groupId memberId alias lines notice success failure',
  getFavGroups: '=> json',

  getChatroomMemberInfo: 'chatroomId maxCount success failure => json',
  createChannel: 'name portrait status desc extra success failure => json',
  modifyChannelInfo: 'channelId type value success failure',
  searchChannel: 'keyword success failure => json',
  isListenedChannel: 'channelId',
  getMyChannels: '=> json',
  destoryChannel: 'channelId success failure',
} as const

export type SupportedOperation = keyof typeof supported
export type UnsupportedOperation = keyof typeof unsupported
export type OperationName = SupportedOperation | UnsupportedOperation

export interface Operation {
  arguments: string[]
  answers: 'value' | 'callbacks'
  /** whether the answer crosses as JSON text */
  json: boolean
  /** whether the app uses it; the module refuses the others */
  reached: boolean
}

export const operations = Object.fromEntries(
  [supported, unsupported].flatMap((table) =>
    Object.entries(table).map(([name, form]) => [name, read(form, table === supported)]),
  ),
) as Record<OperationName, Operation>

function read(form: string, reached: boolean): Operation {
  const [names = '', answer] = form.split('=>')
  const args = names.split(' ').filter(Boolean)
  return {
    arguments: args,
    answers: args.includes('success') ? 'callbacks' : 'value',
    json: answer !== undefined,
    reached,
  }
}
