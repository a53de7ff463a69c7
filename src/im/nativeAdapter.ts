import { type Conversation, cvk, type Long, type MessageContent } from '@/cvk'

/** The client's operations that the IM manager hands on as they are. */
export const forwarded = [
  'getUserInfo',
  'getUserInfos',
  'getUserDisplayName',
  'getGroupMemberDisplayName',
  'getGroupMemberDisplayNameEx',
  'getMyFriendList',
  'getFavUsers',
  'getUnreadFriendRequestCount',
  'isMyFriend',
  'isBlackListed',
  'setFriendAlias',
  'deleteFriend',
  'getGroupInfo',
  'getGroupInfos',
  'getGroupMember',
  'getGroupMembers',
  'addGroupMembers',
  'createGroup',
  'quitGroup',
  'dismissGroup',
  'getConversationInfo',
  'getConversationRead',
  'isConversationSilent',
  'getConversationTop',
  'setConversationTimestamp',
  'getMessages',
  'getMessageById',
  'getMessageByUid',
  'sendConversationMessage',
  'recallMessage',
  'deleteMessage',
  'deleteRemoteMessageByUid',
  'isUserReceiptEnabled',
  'watchOnlineState',
  'unwatchOnlineState',
  'joinChatroom',
  'quitChatroom',
  'getChannelInfo',
  'listenChannel',
] as const satisfies (keyof typeof cvk)[]

export type Forwarded = Pick<typeof cvk, (typeof forwarded)[number]>

/** The phone's IM client, as the IM manager works with it. */
export const nativeAdapter = () => ({
  ...cvk,
  type: 'corvane' as const,
  instance: cvk,
  getConversationList: (types = [0, 1, 2, 3], lines = [0, 1]) => cvk.getConversationList(types, lines),
  getCurrentUserId: cvk.getUserId,
  on: cvk.eventEmitter.on.bind(cvk.eventEmitter),
  off: cvk.eventEmitter.off.bind(cvk.eventEmitter),
  isInitialized: () => cvk.isInitialized,
  /** Ends when the server has the message. */
  sendMessage: (conversation: Conversation, content: MessageContent) =>
    new Promise<Long>((sent, failed) => {
      void cvk.sendConversationMessage(conversation, content, [], null, null, sent, failed)
    }),
})

export type ImAdapter = ReturnType<typeof nativeAdapter>
