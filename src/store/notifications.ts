import { logAt } from '@/base/log'
import {
  type Conversation,
  conversationId,
  cvk,
  type Message,
  messageConfig,
  MessageStatus,
  PersistFlag,
} from '@/cvk'
import { appEvents, appVisible, notifySystem, pageStack } from '@/host'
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

/**
 * Tells the user of a message, unless the chat is muted and nobody called for them, or they see it come: in the
 * open chat, or in the list, whose header the notices would cover while several groups talk.
 */
export function notify(message: Message) {
  const { conversation, direction, status, messageContent } = message
  const settings = notificationUtils.getSettings()
  if (direction === 0 || !settings.receiveNotifications) return
  if (messageConfig.getMessageContentPersitFlag(messageContent.type) !== PersistFlag.Persist_And_Count) return
  const inView = pageStack().at(-1)?.route
  if (appVisible() && (inView === LIST || (inView === CHAT && isOpen(conversation)))) return

  // It was read before it came: the words of a friend request, or on another phone.
  const { unread, unreadMention, unreadMentionAll } = cvk.getConversationInfo(conversation).unreadCount
  if (!(unread + unreadMention + unreadMentionAll)) return

  const mentioned = status === MessageStatus.Mentioned || status === MessageStatus.AllMentioned
  const listed = conversationState.conversationInfoList.find((info) => conversation.equal(info.conversation))
  if (!mentioned && listed?.isSilent) return
  try {
    const text = miscState.enableNotificationMessageDetail ? messageContent.digest(message) : ''
    const onTap = () => appEvents.emit('messageNoticeTapped', conversation)
    notifySystem(mentioned ? '有人@你' : '新消息来了', text, {
      ...settings,
      about: conversationId(conversation),
      onTap,
    })
    notificationUtils.playNewMessageNotification()
  } catch (error) {
    logAt('error', __AT__, '❌ 发送通知时出错:', error)
  }
}
