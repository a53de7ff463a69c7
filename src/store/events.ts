import { insist } from '@/base/insist'
import { session } from '@/base/session'
import {
  type ClientListeners,
  type ConversationInfo,
  ConversationType,
  cvk,
  DismissGroupNotification,
  EventType,
  type FriendRequest,
  type GroupInfo,
  type GroupMember,
  isLongEqual,
  KickoffGroupMemberNotification,
  LeaveChannelChatMessageContent,
  type Long,
  type Message,
  MessageContentType,
  QuitGroupNotification,
  type UserInfo,
} from '@/cvk'
import { toast } from '@/host'
import {
  _loadChannelList,
  _loadFavContactList,
  _loadFavGroupList,
  _loadFriendList,
  _loadFriendRequest,
  _loadSelfUserInfo,
} from './contacts'
import {
  _loadDefaultConversationList,
  _reloadConversation,
  isOpen,
  reloadWhere,
  reloadWithLastMessage,
} from './conversations'
import { beforeFrame } from './frame'
import { setCurrentConversationInfo, takeOnlineStates } from './openConversation'
import { _patchMessage } from './messages'
import { followEnd, refreshSenders, removeMessages, showText, unpick, updateMessage } from './openMessages'
import { hasLearnt } from './people'
import { contactState, conversationState } from './state'
import { showTyping, stopTyping } from './typing'
import { userStore } from './userStore'

const { Single, Group } = ConversationType
const { Streaming_Text_Generating, Typing } = MessageContentType

async function tellWhy(message: Message, failure: number) {
  const { whyNotSent } = await import('./sendFailures')
  toast(whyNotSent(message, failure))
}

/** What has come since notices were made last. */
const untold: (FriendRequest | Message)[] = []
session.attach({ end: () => void untold.splice(0) })

async function tell(news: FriendRequest | Message) {
  if (untold.push(news) > 1) return
  const { notify } = await insist(() => import('./notifications'))
  notify(untold.splice(0))
}

/** Typing notices and the like aren't kept and have no place among the messages; a text being written does. */
const isShown = ({ messageId, messageContent }: Message) =>
  messageId !== 0 || messageContent.type === Streaming_Text_Generating

/** The user is no longer in the group that the notice speaks of. */
function isFarewell({ messageContent: content }: Message) {
  const me = cvk.getUserId()
  return (
    content instanceof DismissGroupNotification ||
    (content instanceof KickoffGroupMemberNotification && content.kickedMembers.includes(me)) ||
    (content instanceof QuitGroupNotification && content.operator === me)
  )
}

function receive(message: Message) {
  const { conversation, messageContent } = message
  const open = isOpen(conversation)
  if (isFarewell(message)) {
    if (open) {
      void setCurrentConversationInfo(null)
      if (message.direction === 1) toast(messageContent.digest(message))
    }
    return beforeFrame(_loadDefaultConversationList)
  }
  _reloadConversation(conversation)
  if (open) {
    if (messageContent.type === Typing) showTyping(message)
    else stopTyping()
    if (messageContent.type === Streaming_Text_Generating) showText(message)
    followEnd()
  }
  void tell(message)
}

/** What the store does about the IM client's events. Lists are read once a frame at most. */
export const handlers: ClientListeners = {
  [EventType.ReceiveMessage]: receive,

  [EventType.SendMessage](message: Message) {
    if (message.messageContent instanceof LeaveChannelChatMessageContent) return
    _reloadConversation(message.conversation)
    if (!isShown(message) || !isOpen(message.conversation)) return
    // Who sends something while reading further up wants to see it go.
    conversationState.shouldAutoScrollToBottom = true
    followEnd()
  },

  /** `failure`: the code with which it wasn't sent */
  [EventType.MessageStatusUpdate](message: Message, failure?: number) {
    reloadWithLastMessage(({ messageId }) => messageId === message.messageId)
    if (isShown(message)) updateMessage(message)
    if (failure && isOpen(message.conversation)) void tellWhy(message, failure)
  },

  [EventType.RecallMessage](_operatorId: string, uid: Long) {
    const isRecalled = ({ messageUid }: Message) => isLongEqual(messageUid, uid)
    reloadWithLastMessage(isRecalled)
    unpick(isRecalled)
    const message = cvk.getMessageByUid(uid)
    if (!message) return
    updateMessage(message)
    // What a draft answers may be a copy of what is listed.
    const { quotedMessage } = conversationState
    if (quotedMessage && isRecalled(quotedMessage)) conversationState.quotedMessage = _patchMessage(message)
  },

  [EventType.MessageDeleted](uid: Long) {
    reloadWithLastMessage(({ messageUid }) => isLongEqual(messageUid, uid))
    removeMessages(({ messageUid }) => isLongEqual(messageUid, uid))
  },

  [EventType.DeleteMessage](id: number) {
    reloadWithLastMessage(({ messageId }) => messageId === id)
    removeMessages(({ messageId }) => messageId === id)
  },

  [EventType.MessageRead]() {
    const open = conversationState.currentConversationInfo
    if (open) conversationState.currentConversationRead = cvk.getConversationRead(open.conversation)
  },

  [EventType.ConversationInfoUpdate]({ conversation }: ConversationInfo) {
    _reloadConversation(conversation)
    followEnd()
  },

  [EventType.UserInfosUpdate](users: UserInfo[]) {
    const ids = new Set(users.map(({ uid }) => uid))
    reloadWhere(
      ({ conversation: { type, target }, lastMessage }) =>
        (type === Single && ids.has(target)) || ids.has(lastMessage?.from ?? ''),
    )
    refreshSenders(ids)
    if (contactState.friendList.some(({ uid }) => ids.has(uid))) {
      beforeFrame(_loadFriendList)
      beforeFrame(_loadFavContactList)
    }
    if (contactState.friendRequestList.some(({ target }) => ids.has(target))) beforeFrame(_loadFriendRequest)
    if (ids.has(cvk.getUserId())) {
      beforeFrame(_loadSelfUserInfo)
      void userStore.getUserInfo(true)
    }
  },

  [EventType.UserOnlineEvent]: takeOnlineStates,

  [EventType.GroupInfosUpdate](groups: GroupInfo[]) {
    const ids = new Set(groups.map(({ target }) => target))
    reloadWhere(({ conversation: { type, target } }) => type === Group && ids.has(target))
    beforeFrame(hasLearnt)
    beforeFrame(_loadFavGroupList)
  },

  [EventType.GroupMembersUpdate](groupId: string, members: GroupMember[]) {
    reloadWhere(({ conversation: { type, target } }) => type === Group && target === groupId)
    refreshSenders(new Set(members.map(({ memberId }) => memberId)))
  },

  [EventType.FriendRequestUpdate](requests: FriendRequest[]) {
    beforeFrame(_loadFriendRequest)
    requests.forEach(tell)
  },

  [EventType.FriendListUpdate]() {
    beforeFrame(_loadFriendList)
    beforeFrame(_loadFriendRequest)
    beforeFrame(_loadFavContactList)
    refreshSenders()
    beforeFrame(_loadDefaultConversationList)
  },

  [EventType.SettingUpdate]() {
    beforeFrame(_loadDefaultConversationList)
    beforeFrame(_loadFavContactList)
    beforeFrame(_loadFavGroupList)
    beforeFrame(_loadChannelList)
    followEnd()
  },

  [EventType.ChannelInfosUpdate]() {
    beforeFrame(_loadDefaultConversationList)
    beforeFrame(_loadChannelList)
  },
}
