/*
 * Defines the text messages: plain ones that may quote an earlier message, a variant with its own
 * type, and the two stages of a streamed text. A quote starts in `QuoteInfo.initWithMessage`,
 * travels as JSON with short keys in `binaryContent`, and comes back through `readQuote`, while
 * the text itself travels in `searchableContent`. Uids exceed what a JavaScript number holds
 * exactly, so they are strings whenever `JSON.stringify` or `JSON.parse` handles them.
 */
import { legibly } from '@/base/legible'
import { logAt } from '@/base/log'
import { fromBase64, toBase64 } from '../base64'
import { Long, type LongValue, longToString, numberizeLongField, stringifyLongField, toLong } from '../long'
import type { Message } from '../model/Message'
import type { ReceivedPayload } from '../model/MessagePayload'
import { contentOf, whole } from './fields'
import { MessageContentType } from './contentTypes'
import { text } from './kinds'
import { MessageContent } from './MessageContent'
import { lookUps } from '../lookUps'

const MAX_DIGEST = 48

/** The text's beginning, in whole characters as people see them: an emoji may be made of many units. */
function beginning(text: string, length: number) {
  if (text.length <= length) return text
  let end = 0
  // Twice the length is enough and bounds the work on a long text. Cutting at exactly `length`
  // would make a split character look whole; one split at the double length already ends past the
  // limit and is left out.
  for (const { index, segment } of new Intl.Segmenter().segment(text.slice(0, length * 2))) {
    // A first character longer than the limit leaves `end` at 0, and so an empty digest.
    if (index + segment.length > length) break
    end = index + segment.length
  }
  return text.slice(0, end)
}

/** The earlier message that a text answers. */
export class QuoteInfo {
  messageUid = Long.NEG_ONE
  userId = ''
  userDisplayName = ''
  messageDigest = ''

  /**
   * Without a message the quote keeps its defaults, uid -1 and empty strings. Name and digest are
   * taken as they are now and don't follow later changes.
   */
  static initWithMessage(message?: Message | null) {
    const quote = new QuoteInfo()
    if (!message) return quote
    quote.messageUid = toLong(message.messageUid)
    quote.userId = message.from
    quote.userDisplayName = lookUps.user(message.from).displayName
    quote.messageDigest = beginning(message.messageContent.digest(message), MAX_DIGEST)
    return quote
  }

  /**
   * `u` is still a string here; `TextMessageContent.encode` makes it a number after stringifying.
   */
  encode() {
    return {
      u: longToString(this.messageUid),
      i: this.userId,
      n: this.userDisplayName,
      d: this.messageDigest,
    }
  }

  /** Reads the short keys of messages and the long ones of drafts. */
  decode(raw: Partial<Record<'u' | 'messageUid', LongValue> & Record<string, any>>) {
    // The uid decides for all fields, so the two sets of keys are never mixed. A missing `raw`
    // throws, which `readQuote` turns into no quote.
    const isLong = !!raw.messageUid
    this.messageUid = toLong(raw.messageUid || raw.u)
    this.userId = (isLong ? raw.userId : raw.i) ?? ''
    this.userDisplayName = (isLong ? raw.userDisplayName : raw.n) ?? ''
    this.messageDigest = (isLong ? raw.messageDigest : raw.d) ?? ''
  }
}

export class TextMessageContent extends MessageContent {
  quoteInfo?: QuoteInfo

  constructor(
    public content = '',
    mentionedType = 0,
    mentionedTargets: string[] = [],
  ) {
    super(MessageContentType.Text, mentionedType, mentionedTargets)
  }

  setQuoteInfo(quoteInfo?: QuoteInfo) {
    this.quoteInfo = quoteInfo
  }

  override digest() {
    return this.content
  }

  override encode() {
    const payload = super.encode()
    payload.searchableContent = this.content
    if (this.quoteInfo) {
      const json = JSON.stringify({ quote: this.quoteInfo.encode() })
      // Works on the finished JSON: `"u":"9007199254740993"` loses the quotes around its digits,
      // which `JSON.stringify` could not write from a number without rounding.
      payload.binaryContent = toBase64(numberizeLongField(json, 'u'))
    }
    return payload
  }

  override decode(payload: ReceivedPayload) {
    super.decode(payload)
    this.content = text.read(payload.searchableContent)
    if (payload.binaryContent) this.quoteInfo = readQuote(payload.binaryContent)
  }
}

/** A quote that can't be read doesn't cost the reader the text. */
function readQuote(binaryContent: string) {
  try {
    const json = fromBase64(binaryContent)
    // Drops what some peers leave behind the object. Without any `}` this gives an empty string,
    // which fails to parse.
    const object = json.slice(0, json.lastIndexOf('}') + 1)
    const quote = new QuoteInfo()
    // The digits must become a string before parsing, or `JSON.parse` would round them.
    quote.decode(JSON.parse(stringifyLongField(object, 'u'), legibly).quote)
    return quote
  } catch {
    logAt('warn', __AT__, 'a text came with a quote that cannot be read')
    return undefined
  }
}

/** A text that is kept but not counted as unread. */
export class PTextMessageContent extends TextMessageContent {
  constructor(content?: string, mentionedType?: number, mentionedTargets?: string[]) {
    super(content, mentionedType, mentionedTargets)
    // Must follow `super`, which sets the type to `Text`.
    this.type = MessageContentType.P_Text
  }
}

/**
 * Builds the common base of both stages: the text is read from `searchableContent`, the stream's
 * id from `content`.
 */
const streaming = (type: MessageContentType) =>
  contentOf(type, { text: whole('searchableContent', text), streamId: whole('content', text) }, [])

/** A text under way: each message of a stream holds all of it so far. */
export class StreamingTextGeneratingMessageContent extends streaming(
  MessageContentType.Streaming_Text_Generating,
) {
  override digest() {
    return this.text
  }
}

export class StreamingTextGeneratedMessageContent extends streaming(
  MessageContentType.Streaming_Text_Generated,
) {
  override digest() {
    return this.text
  }
}
