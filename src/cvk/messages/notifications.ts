import { logAt } from '@/base/log'
import type { LongValue } from '../long'
import { ConversationType } from '../model/ConversationType'
import type { Message } from '../model/Message'
import type { ReceivedPayload } from '../model/MessagePayload'
import { SecretChatState } from '../model/SecretChatState'
import { contentOf, key, whole } from './fields'
import { MessageContentType } from './contentTypes'
import { list, long, optional, packed, text } from './kinds'
import { NotificationMessageContent } from './MessageContent'
import { lookUps } from '../lookUps'

export class RecallMessageNotification extends contentOf(
  MessageContentType.RecallMessage_Notification,
  { operatorId: whole('content', text), messageUid: whole('binaryContent', packed(long)) },
  ['operatorId', 'messageUid'],
  NotificationMessageContent,
) {
  /** The recalled message: its author can edit the text again. */
  originalSender = ''
  originalContentType?: number
  originalSearchableContent = ''
  originalContent = ''
  originalExtra = ''
  originalMessageTimestamp?: LongValue

  override formatNotification({ conversation }: Message) {
    const { operatorId } = this
    if (operatorId === lookUps.myId()) return '您撤回了一条消息'
    const inGroup = conversation.type === ConversationType.Group
    const name = inGroup ? lookUps.memberName(conversation.target, operatorId) : lookUps.userName(operatorId)
    return `${name}撤回了一条消息`
  }

  override decode(payload: ReceivedPayload) {
    super.decode(payload)
    try {
      this.setExtra(payload.extra)
    } catch {
      logAt('error', __AT__, 'decode recallMessage extra error')
    }
  }

  setExtra(extra?: string) {
    if (!extra) return
    // some peers write line breaks bare into their strings
    const json = extra.replaceAll('\n', '\\n').replaceAll('\r', '\\r').replaceAll('\t', '\\t')
    const { s, t, sc, c, e, ts } = JSON.parse(json)
    this.originalSender = text.read(s)
    this.originalContentType = t
    this.originalSearchableContent = text.read(sc)
    this.originalContent = text.read(c)
    this.originalExtra = text.read(e)
    this.originalMessageTimestamp = long.read(ts)
  }
}

export class TipNotification extends contentOf(
  MessageContentType.Tip_Notification,
  { tip: whole('content', text) },
  ['tip'],
  NotificationMessageContent,
) {
  override formatNotification() {
    return this.tip
  }
}

export class FriendGreetingNotification extends contentOf(
  MessageContentType.Friend_Greeting,
  {},
  [],
  NotificationMessageContent,
) {
  override formatNotification() {
    return '以上是打招呼的内容'
  }
}

export class FriendAddedNotification extends contentOf(
  MessageContentType.Friend_Added,
  {},
  [],
  NotificationMessageContent,
) {
  override formatNotification() {
    return '你们已经是好友了，可以开始聊天了。'
  }
}

/** A card from a service, with labelled rows. */
export class RichNotificationMessageContent extends contentOf(
  MessageContentType.Rich_Notification,
  {
    title: whole('pushContent', optional(text)),
    desc: whole('content', optional(text)),
    remark: key('remark', optional(text)),
    exName: key('exName', optional(text)),
    exPortrait: key('exPortrait', optional(text)),
    /** opened when the card is tapped */
    exUrl: key('exUrl', optional(text)),
    appId: key('appId', optional(text)),
    datas: key('datas', optional(list<{ key: string; value: string }>())),
  },
  [],
  NotificationMessageContent,
) {
  override formatNotification() {
    return this.title ?? ''
  }
}

const secretChatTexts: Record<SecretChatState, string> = {
  [SecretChatState.Starting]: '等待对方响应',
  [SecretChatState.Accepting]: '密聊会话建立中',
  [SecretChatState.Established]: '密聊会话已建立',
  [SecretChatState.Canceled]: '密聊会话已取消',
}

export class StartSecretChatNotification extends contentOf(
  MessageContentType.StartSecretChat_Notification,
  {},
  [],
  NotificationMessageContent,
) {
  override formatNotification({ conversation }: Message) {
    const state = lookUps.secretChatState(conversation.target)
    return secretChatTexts[state as SecretChatState] ?? '密聊会话不可用'
  }
}
