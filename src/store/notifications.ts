import { watch } from 'vue'
import { logAt } from '@/base/log'
import {
  type Conversation,
  conversationId,
  cvk,
  EventType,
  type FriendRequest,
  isLongEqual,
  type Long,
  Message,
  messageConfig,
  MessageStatus,
  PersistFlag,
} from '@/cvk'
import { appEvents, appVisible, dismissAppNotices, openPage, pageStack } from '@/host'
import { goesOutside, isTold, notifySystem } from '@/host/notifySystem'
import { notificationUtils } from '@/services/notificationUtils'
import { isOpen } from './conversations'
import { contactState, conversationState, miscState } from './state'

declare global {
  interface AppEvents {
    messageNoticeTapped: [conversation: Conversation]
  }
}

const LIST = 'pages/chat/index'
const CHAT = 'pages/conversation/ConversationPage'
const REQUESTS = 'pages/contact/NewFriendListPage'

const callsUser = ({ status }: Message) =>
  status === MessageStatus.Mentioned || status === MessageStatus.AllMentioned

/** The message of which a notice tells, by what that is about: a chat has one in the window and one outside. */
const told = new Map<string, Message>()

function takeBack(isMeant: (message: Message) => boolean) {
  for (const [notice, message] of told) {
    if (!isMeant(message)) continue
    told.delete(notice)
    dismissAppNotices((about) => about === notice)
  }
}

const takeBackMessage = (uid: Long) => takeBack(({ messageUid }) => isLongEqual(messageUid, uid))
cvk.eventEmitter.on(EventType.RecallMessage, (_operatorId, uid) => takeBackMessage(uid))
cvk.eventEmitter.on(EventType.MessageDeleted, takeBackMessage)

/** A notice lasts as long as its chat is listed with something unread, which another phone may end too. */
watch(
  () => conversationState.conversationInfoList,
  (list) => {
    const isUnread = (chat: Conversation) =>
      list.some(({ conversation, _unread }) => _unread && conversation.equal(chat))
    takeBack(({ conversation }) => !isUnread(conversation))
  },
  { flush: 'sync' },
)

/** All friend requests have one notice, which lasts until they are read. */
watch(
  () => contactState.unreadFriendRequestCount,
  (count) => count || dismissAppNotices((about) => about === REQUESTS),
)

/** Tells the user of what has come: in one notice a chat, for a phone that was away may hear of hundreds in one go. */
export function notify(came: (FriendRequest | Message)[]) {
  const due = new Set<string>()
  const news = came.filter((one) => one instanceof Message).filter(isNews)
  const isAsked = came.some((one) => !(one instanceof Message) && isNewRequest(one))
  for (const message of news) {
    const about = `${goesOutside() ? 'outside ' : ''}${conversationId(message.conversation)}`
    const before = told.get(about)
    // What calls for the user is not hidden by what is said after it.
    const isHidden = before && callsUser(before) && (due.has(about) || isTold(about))
    if (isHidden && !callsUser(message)) continue
    told.set(about, message)
    due.add(about)
  }
  try {
    for (const about of due) show(told.get(about)!, about)
    if (isAsked) showRequests()
    if (news.length || isAsked) notificationUtils.playNewMessageNotification()
  } catch (error) {
    logAt('error', __AT__, '❌ 发送通知时出错:', error)
  }
}

/**
 * Not when its author is blocked, the chat is muted and nobody called for the user, or they see it come: in the open
 * chat, or in the list, whose header the notices would cover while several groups talk.
 */
function isNews(message: Message) {
  const { conversation, direction, from, messageContent } = message
  const { receiveNotifications } = notificationUtils.getSettings()
  if (direction === 0 || !receiveNotifications || cvk.isBlackListed(from)) return false
  if (messageConfig.getMessageContentPersitFlag(messageContent.type) !== PersistFlag.Persist_And_Count)
    return false
  const inView = pageStack().at(-1)?.route
  if (appVisible() && (inView === LIST || (inView === CHAT && isOpen(conversation)))) return false

  // It was read before it came: the words of a friend request, or on another phone.
  const { unread, unreadMention, unreadMentionAll } = cvk.getConversationInfo(conversation).unreadCount
  if (!(unread + unreadMention + unreadMentionAll)) return false
  const listed = conversationState.conversationInfoList.find((info) => conversation.equal(info.conversation))
  return callsUser(message) || !listed?.isSilent
}

/** Not when it was read as it came, by whoever has the page with all of them before their eyes. */
function isNewRequest({ target, status, readStatus }: FriendRequest) {
  const { receiveNotifications } = notificationUtils.getSettings()
  if (status || readStatus || !receiveNotifications || cvk.isBlackListed(target)) return false
  return cvk.getUnreadFriendRequestCount() > 0
}

function show(message: Message, about: string) {
  const { conversation, messageContent } = message
  const text = miscState.enableNotificationMessageDetail ? messageContent.digest(message) : ''
  const onTap = () => appEvents.emit('messageNoticeTapped', conversation)
  const title = callsUser(message) ? '有人@你' : '新消息来了'
  notifySystem(title, text, { ...notificationUtils.getSettings(), about, onTap })
}

function showRequests() {
  const onTap = () =>
    openPage(`/${REQUESTS}`, { instead: pageStack().filter(({ route }) => route === REQUESTS) })
  notifySystem('有新的好友请求', '', { ...notificationUtils.getSettings(), about: REQUESTS, onTap })
}
