/*
 * Sends messages and uploads media through the IM module. Every way of sending ends in
 * `sendMessageEx`, which encodes the content, stores a file that has no path yet and makes the
 * native call. The module's callbacks write id, time, uid and status into the same Message object
 * before the caller's callbacks run, so a caller can go on showing the object it passed in. The
 * returned promise doesn't tell whether the message was sent; that comes through `success` or
 * `failure`.
 */
import { logAt } from '@/base/log'
import { keepFile } from '@/host/files'
import { type Long, type LongValue, toLong } from '../long'
import { MediaMessageContent, type MessageContentMediaType } from '../messages'
import type { MessageContent } from '../messages/MessageContent'
import type { Conversation } from '../model/Conversation'
import { Message } from '../model/Message'
import { MessageStatus } from '../model/MessageStatus'
import type { Failed, Succeeded } from './ask'
import { bridge, native } from './bridge'
import { messageOperations } from './messages'

type Prepared = ((messageId: number, timestamp: number) => void) | null
type Progress = ((sent: number, total: number) => void) | null
type Sent = ((uid: Long, timestamp: number) => void) | null

/**
 * Used when the content can't be encoded or its file can't be stored; the module isn't asked in
 * either case.
 */
const nothingToSend = 8
/**
 * These texts go to the log only, callers get the number.
 */
const failures: Record<number, string> = {
  1: '网络连接失败',
  2: '发送超时',
  3: '文件不存在（检查 localPath）',
  4: '文件格式不支持',
  5: '权限不足',
  6: '用户未登录或 token 失效',
  7: '服务器拒绝',
  [nothingToSend]: '消息内容为空',
}

/** Everybody in the conversation, if nobody in particular is named. */
type Receivers = Message['to'] | null

/** Sends a message; `message` itself follows what becomes of it. */
async function sendMessageEx(
  message: Message,
  toUsers?: Receivers,
  prepared?: Prepared,
  progress?: Progress,
  success?: Sent,
  failure?: Failed,
) {
  // Sets the status ahead of the callback, so that a caller who looks at the message in `failure`
  // finds it failed.
  const fail = (code: number) => {
    logAt('error', __AT__, '❌ 消息发送失败！错误码:', code, failures[code] ?? '未知错误')
    message.status = MessageStatus.SendFailure
    failure?.(code)
  }

  try {
    const content = message.messageContent
    // Encoded before the file is stored, hence without its path, which is why the path is added to
    // both the encoded and the original content below.
    message.content = content.encode()
    if (content instanceof MediaMessageContent && !content.localPath && content.file instanceof File) {
      // the app made it itself, as it does for a long chat record
      message.content.localMediaPath = content.localPath = await keepFile(content.file, content.file.name)
    }
  } catch (error) {
    logAt('error', __AT__, '消息内容无法编码:', error)
    // An encoding error arises before the first await, so a direct call would reach the caller's
    // `failure` before this function had returned.
    queueMicrotask(() => fail(nothingToSend))
    return
  }
  message.from = bridge.userId
  // Takes a list, a single id or nothing: ['gu'] and 'gu' both give ['gu'], while '' and null give
  // [].
  message.to = [toUsers ?? []].flat().filter(Boolean)
  native('sendMessage', [message.conversation, message.content, message.to, 0], {
    prepared([messageId, time]: [number, LongValue]) {
      message.messageId = messageId
      // The time may come as text; it holds until success brings another.
      message.timestamp = Number(time)
      prepared?.(messageId, message.timestamp)
    },
    progress: ([sent, total]: [number, number]) => progress?.(sent, total),
    success([uid, time]: [LongValue, LongValue]) {
      message.status = MessageStatus.Sent
      message.messageUid = toLong(uid)
      message.timestamp = Number(time)
      // Done before `success` is called, so that the caller finds the uploaded file's address in
      // the content.
      if (message.messageContent instanceof MediaMessageContent) takeUploaded(message)
      success?.(message.messageUid, message.timestamp)
    },
    failure: fail,
  })
}

/** The stored message knows where its file has gone. */
function takeUploaded(message: Message) {
  // Depends on the id that `prepared` has written to the message.
  const stored = messageOperations.getMessageById(message.messageId)
  if (stored) message.messageContent = stored.messageContent
  else logAt('warn', __AT__, '⚠️ 未能获取到更新后的媒体消息内容，可能同步延迟')
}

export const sendingOperations = {
  sendMessageEx,
  sendMessage: (
    message: Message,
    prepared?: Prepared,
    progress?: Progress,
    success?: Sent,
    failure?: Failed,
  ) => sendMessageEx(message, [], prepared, progress, success, failure),
  // The Message made here isn't returned, so callers learn its id and uid from the callbacks.
  sendConversationMessage: (
    conversation: Conversation,
    content: MessageContent,
    toUsers?: Receivers,
    prepared?: Prepared,
    progress?: Progress,
    success?: Sent,
    failure?: Failed,
  ) => sendMessageEx(new Message(conversation, content), toUsers, prepared, progress, success, failure),

  /** `data` is base64, or a data URL. */
  async uploadMedia(
    fileName: string,
    data: string,
    mediaType: MessageContentMediaType,
    success?: Succeeded<string>,
    failure?: Failed,
    progress?: Progress,
  ) {
    // 'data:image/png;base64,AAAA' is cut after its first comma and leaves 'AAAA'. Bare base64
    // contains no comma, so it can't be mistaken for a data URL.
    const base64 = data.includes('base64,') ? data.slice(data.indexOf(',') + 1) : data
    native('uploadMedia', [fileName, base64, mediaType], { success, failure, progress })
  },
}
