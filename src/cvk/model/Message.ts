import { logAt } from '@/base/log'
import { isKept } from '@/native/im/protocol'
import { bytesToBase64 } from '../base64'
import { Long, type LongValue, toLong } from '../long'
import { UnknownMessageContent } from '../messages/fallbacks'
import { MessageContent, NotificationMessageContent } from '../messages/MessageContent'
import { lookUps } from '../lookUps'
import { RecallMessageNotification } from '../messages/notifications'
import { messageConfig } from '../messages/registry'
import { Conversation } from './Conversation'
import { ConversationType } from './ConversationType'
import type { ReceivedPayload } from './MessagePayload'
import { MessageStatus } from './MessageStatus'

/** A message object as the native IM client gives it; further fields ride along. */
export interface NativeMessage {
  conversation: { conversationType?: number; type?: number; target: string; line?: number }
  content: ReceivedPayload & { messageContentType?: number }
  messageId?: number | string
  messageUid?: LongValue
  timestamp?: LongValue
  serverTime?: LongValue
  from?: string
  sender?: string
  [field: string]: unknown
}

/** A message object as the IM server gives it to web clients. */
interface WebMessage {
  conversation: { type: number; target: string; line: number }
  content: ReceivedPayload & { data?: number[] }
  fromUser: string
  messageId: LongValue
  serverTimestamp: LongValue
  localExtra?: string
}

export class Message {
  from = ''
  /** the payload, as it came or as it was encoded for sending */
  content: ReceivedPayload = {}
  /** the local id; 0 for what isn't kept */
  messageId = 0
  vyqMessageId = ''
  /** 0 sent by oneself, 1 received */
  direction = 0
  status = MessageStatus.Sending
  /** the server's id; -1 until it is known */
  messageUid = Long.NEG_ONE
  /** server time in milliseconds */
  timestamp = 0
  to: string | string[] = ''
  localExtra = ''

  constructor(
    public conversation = new Conversation(),
    public messageContent = new MessageContent(),
  ) {}

  /** The message of a received object; null when it is none or is to be dropped. */
  static fromProtoMessage(proto: NativeMessage | WebMessage | null | undefined): Message | null {
    if (!proto?.conversation?.target) return null
    return 'fromUser' in proto ? fromWebMessage(proto as WebMessage) : fromNativeMessage(proto)
  }

  /** A content inside another one, said by `from`. Fails when it can't be decoded. */
  static messageContentFromMessagePayload(payload: ReceivedPayload, from: string): MessageContent {
    const content = new (messageConfig.getMessageContentClazz(payload.type ?? -1))()
    content.decode(payload)
    if (content instanceof NotificationMessageContent) {
      const cause = content instanceof RecallMessageNotification ? content.operatorId : from
      content.fromSelf = cause === lookUps.myId()
    }
    return content
  }

  static toMessagePayload(message: Message) {
    return message.messageContent.encode()
  }
}

function fromNativeMessage(proto: NativeMessage) {
  const messageId = Number(proto.messageId ?? 0)
  if (messageId === -1) return null
  const from = proto.from || proto.sender || ''
  const content = readContent(proto.content, proto.content?.type ?? proto.content?.messageContentType, from)
  if (!content) return null
  const { conversationType, type, target, line } = proto.conversation
  return Object.assign(new Message(), proto, {
    conversation: new Conversation(conversationType ?? type, target, line),
    messageContent: content,
    messageId,
    messageUid: toLong(proto.messageUid ?? -1),
    timestamp: Number(proto.timestamp) || Number(proto.serverTime) || 0,
    from,
  }) as Message
}

function fromWebMessage(proto: WebMessage) {
  const { content: payload, fromUser: from } = proto
  if (payload.data?.length) payload.binaryContent = bytesToBase64(Uint8Array.from(payload.data))
  const content = readContent(payload, payload.type, from)
  if (!content) return null
  content.extra = payload.extra

  const { type, target, line } = proto.conversation
  const me = lookUps.myId()
  const own = from === me
  const peer = own || type !== ConversationType.Single ? target : from
  const message = new Message(new Conversation(type, peer, line), content)
  message.from = from
  message.content = payload
  message.messageUid = toLong(proto.messageId)
  message.timestamp = Number(proto.serverTimestamp)
  message.localExtra = proto.localExtra ?? ''
  message.direction = own ? 0 : 1
  message.status = own ? MessageStatus.Sent : MessageStatus.Unread
  if (!own && payload.mentionedType === 2) message.status = MessageStatus.AllMentioned
  if (!own && payload.mentionedType === 1 && payload.mentionedTarget?.includes(me)) {
    message.status = MessageStatus.Mentioned
  }
  return message
}

/** What is kept in the history stays there as an unknown content when it can't be read; the rest is dropped. */
function readContent(payload: ReceivedPayload, type = -1, from: string) {
  const content = new (messageConfig.getMessageContentClazz(type))()
  try {
    content.decode(payload)
  } catch {
    // the error's text may quote the message
    logAt('error', __AT__, 'decode message payload failed, fallback to unkownMessage', type)
    return isKept(messageConfig.getMessageContentPersitFlag(type)) ? new UnknownMessageContent(payload) : null
  }
  if (content instanceof NotificationMessageContent) content.fromSelf = from === lookUps.myId()
  return content
}
