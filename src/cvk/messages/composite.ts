import { LONGEST_TEXT } from '@/native/im/protocol'
import { fromBase64, toBase64 } from '../base64'
import {
  compareLong,
  isLongLike,
  Long,
  longToString,
  numberizeLongField,
  stringifyLongField,
  toLong,
} from '../long'
import { Conversation } from '../model/Conversation'
import { Message } from '../model/Message'
import type { ReceivedPayload } from '../model/MessagePayload'
import { ArticlesMessageContent } from './articles'
import { UnknownMessageContent } from './fallbacks'
import { MessageContentType } from './contentTypes'
import { text } from './kinds'
import { MediaMessageContent } from './media'

/** So much of the list travels in the message itself; a longer one goes along as a file. */
const MAX_INLINE = 20480
const longKeys = ['uid', 'serverTime']

/** The keys of a message's payload in its entry of the list. */
const payloadKeys = Object.entries({
  ctype: 'type',
  csc: 'searchableContent',
  cpc: 'pushContent',
  cpd: 'pushData',
  cc: 'content',
  cmt: 'mentionedType',
  cmts: 'mentionedTargets',
  ce: 'extra',
  cbc: 'binaryContent',
  mt: 'mediaType',
  mru: 'remoteMediaUrl',
} as const)

/** A chat record: other messages, forwarded as one. */
export class CompositeMessageContent extends MediaMessageContent {
  title = ''
  /** oldest first */
  messages: Message[] = []
  /** The whole list was fetched: what travels inline doesn't replace it any more. */
  loaded = false

  constructor() {
    super(MessageContentType.Composite_Message)
  }

  override digest() {
    return `[聊天记录]${this.title}`
  }

  /** Articles become their links, one message each. */
  setMessages(messages: Message[]) {
    this.messages = messages
      .flatMap((message) => {
        const content = message.messageContent
        if (!(content instanceof ArticlesMessageContent)) return message
        return content
          .toLinkMessageContent()
          .map((messageContent) => Object.assign(new Message(), message, { messageContent }))
      })
      .sort((a, b) => compareLong(a.messageUid, b.messageUid))
  }

  override encode() {
    const payload = super.encode()
    const entries = this.messages.map(entryOf)
    const texts = entries.map((entry) => JSON.stringify(entry))
    const searchable = entries.map(({ csc }) => csc && `${csc} `).join('')

    let length = 0
    const fitting = texts.findIndex((text, i) => (length += text.length) > MAX_INLINE && i > 0)
    if (fitting > 0 && !this.remotePath) this.file ??= new File([listOf(texts)], `ckv-${Date.now()}.data`)

    payload.content = this.title
    if (searchable) payload.searchableContent = searchable.slice(0, LONGEST_TEXT)
    payload.binaryContent = toBase64(listOf(fitting > 0 ? texts.slice(0, fitting) : texts))
    return payload
  }

  override decode(payload: ReceivedPayload) {
    super.decode(payload)
    this.title = text.read(payload.content)
    // A long one comes to a list without its messages.
    if (payload.binaryContent) this._decodeMessages(fromBase64(payload.binaryContent))
  }

  /** Takes over the list from its text: what travels inline, or what the file at `remotePath` holds. */
  _decodeMessages(text: string) {
    if (this.loaded) return
    const json = text.slice(0, text.lastIndexOf('}') + 1)
    this.messages = JSON.parse(longKeys.reduce(stringifyLongField, json)).ms.map(messageOf)
  }
}

function listOf(entries: string[]) {
  return longKeys.reduce(numberizeLongField, `{"ms":[${entries.join(',')}]}`)
}

function entryOf({ messageContent, conversation, ...message }: Message): Record<string, unknown> {
  const payload = messageContent.encode()
  return {
    uid: longToString(message.messageUid),
    type: conversation.type,
    target: conversation.target,
    line: conversation.line,
    from: message.from,
    tos: message.to,
    direction: message.direction,
    status: message.status,
    serverTime: longToString(message.timestamp),
    ...Object.fromEntries(payloadKeys.map(([key, part]) => [key, payload[part]])),
    cbc: payload.binaryContent || undefined,
    ...(messageContent instanceof MediaMessageContent && { mt: messageContent.mediaType }),
  }
}

function messageOf(entry: any) {
  const { uid, type, target, line, from = '', tos, direction, status, serverTime } = entry ?? {}
  const payload: ReceivedPayload = Object.fromEntries(payloadKeys.map(([key, part]) => [part, entry?.[key]]))
  return Object.assign(new Message(new Conversation(type, target, line), contentIn(payload, from)), {
    messageUid: isLongLike(uid) ? toLong(uid) : Long.NEG_ONE,
    from,
    to: tos,
    direction,
    status,
    timestamp: Number(serverTime),
    content: payload,
  })
}

/** An entry that can't be read is an unknown message; the others don't suffer. */
function contentIn(payload: ReceivedPayload, from: string) {
  try {
    return Message.messageContentFromMessagePayload(payload, from)
  } catch {
    return new UnknownMessageContent(payload)
  }
}
