import { watch } from 'vue'
import { logAt } from '@/base/log'
import {
  type Conversation,
  conversationId,
  cvk,
  EventType,
  isLongEqual,
  type Long,
  type Message,
  messageConfig,
  MessageStatus,
  PersistFlag,
} from '@/cvk'
import { appEvents, appVisible, dismissAppNotices, pageStack } from '@/host'
import { goesOutside, isTold, notifySystem } from '@/host/notifySystem'
import { notificationUtils } from '@/services/notificationUtils'
import { isOpen } from './conversations'
import { conversationState, miscState } from './state'

declare global {
  interface AppEvents {
    messageNoticeTapped: [conversation: Conversation]
  }
}

const LIST = 'pages/chat/index'
const CHAT = 'pages/conversation/ConversationPage'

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

/**
 * Tells the user of a message, unless they have blocked its author, the chat is muted and nobody called for them, or
 * they see it come: in the open chat, or in the list, whose header the notices would cover while several groups talk.
 */
export function notify(message: Message) {
  const { conversation, direction, from, messageContent } = message
  const settings = notificationUtils.getSettings()
  if (direction === 0 || !settings.receiveNotifications || cvk.isBlackListed(from)) return
  if (messageConfig.getMessageContentPersitFlag(messageContent.type) !== PersistFlag.Persist_And_Count) return
  const inView = pageStack().at(-1)?.route
  if (appVisible() && (inView === LIST || (inView === CHAT && isOpen(conversation)))) return

  // It was read before it came: the words of a friend request, or on another phone.
  const { unread, unreadMention, unreadMentionAll } = cvk.getConversationInfo(conversation).unreadCount
  if (!(unread + unreadMention + unreadMentionAll)) return

  const mentioned = callsUser(message)
  const listed = conversationState.conversationInfoList.find((info) => conversation.equal(info.conversation))
  if (!mentioned && listed?.isSilent) return
  const about = `${goesOutside() ? 'outside ' : ''}${conversationId(conversation)}`
  const before = told.get(about)
  try {
    // What calls for the user is not hidden by what is said after it.
    if (mentioned || !before || !callsUser(before) || !isTold(about)) {
      const text = miscState.enableNotificationMessageDetail ? messageContent.digest(message) : ''
      const onTap = () => appEvents.emit('messageNoticeTapped', conversation)
      notifySystem(mentioned ? '有人@你' : '新消息来了', text, { ...settings, about, onTap })
      told.set(about, message)
    }
    notificationUtils.playNewMessageNotification()
  } catch (error) {
    logAt('error', __AT__, '❌ 发送通知时出错:', error)
  }
}
