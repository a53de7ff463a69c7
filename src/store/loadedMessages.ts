import { shallowReactive } from 'vue'
import { type Message, MessageContentType, MessageStatus } from '@/cvk'
import { SILENCE } from './messages'
import type { ListedMessage } from './records'

const { Streaming_Text_Generating, Streaming_Text_Generated } = MessageContentType

/** What is loaded of one conversation: a stretch without holes, oldest first. */
export class LoadedMessages {
  list: ListedMessage[] = []
  private known = new Map<string | number, ListedMessage>()
  /** when the message ahead of the first one was written; 0 when there is none */
  private before = 0

  constructor(private decorate: (message: Message) => ListedMessage) {}

  find(message: Message) {
    for (const id of idsOf(message)) {
      const found = this.known.get(id)
      if (found) return found
    }
  }

  /** The newest message that the server knows. */
  get newest() {
    return this.list.findLast(isAtServer)
  }

  /** Whether messages may be missing between these and a page of newer ones. */
  isApartFrom(page: Message[]) {
    const first = page.find(isAtServer)
    return !!first && !!this.newest?.messageUid.lessThan(first.messageUid)
  }

  /** Shows a text while it is being written. */
  write(message: Message) {
    const text = this.take(message)
    this.reset([...this.list.filter((one) => one !== text), text])
  }

  /** Takes over what became of a message. Where one stands that the server has just got, its page tells. */
  update(message: Message) {
    const known = this.find(message)
    if (known && isAtServer(known) === isAtServer(message)) this.take(message)
  }

  /**
   * Puts in a stretch of the conversation. It has all that the server has from its first message to its last, or to
   * the end: what else was loaded there is gone. `before` is when the message ahead of it was written.
   */
  merge(page: Message[], before = 0, isEnd = false) {
    const start = page.find(isAtServer)
    const first = start?.messageUid
    const last = page.findLast(isAtServer)?.messageUid
    const older = this.list.filter(
      (one) => isAtServer(one) && !(first && one.messageUid.greaterThanOrEqual(first)),
    )
    const newer = this.list.filter((one) => !isEnd && last && one.messageUid.greaterThan(last))
    /** The end also has all that couldn't be sent since its first message. */
    const isOver = (one: Message) =>
      isOnWay(one) ||
      (one.status === MessageStatus.SendFailure && !(start && one.timestamp < start.timestamp))
    const own = this.list.filter((one) => !isAtServer(one) && !(isEnd && isOver(one)))
    if (!older.length) this.before = before
    const taken = page.map((message) => this.take(message))
    // Where the server has none of them, only their time tells where they belong.
    const put = new Set([...older, ...(first ? taken : []), ...newer])
    const list = [...put]
    for (const one of new Set([...own, ...taken])) {
      const place = placeOf(one, list)
      // Ahead of all that is loaded there may be others: it comes with them.
      if (!put.has(one) && (place || !first)) list.splice(place, 0, one)
    }
    this.reset(list)
  }

  replace(page: Message[], before = 0) {
    this.reset([])
    this.merge(page, before)
  }

  remove(which: (message: ListedMessage) => boolean) {
    const left = this.list.filter((message) => !which(message))
    if (left.length < this.list.length) this.reset(left)
  }

  private reset(list: ListedMessage[]) {
    this.list = list
    this.known.clear()
    let { before } = this
    for (const message of list) {
      this.index(message)
      message._showTime = before > 0 && message.timestamp - before > SILENCE
      before = message.timestamp
    }
  }

  /** A message that is known stays the object that it is. */
  private take(message: Message) {
    const known = this.find(message)
    if (known && isSame(known, message)) return known
    const listed = known
      ? Object.assign(known, this.decorate(message))
      : shallowReactive(this.decorate(message))
    this.index(listed)
    return listed
  }

  private index(message: ListedMessage) {
    for (const id of idsOf(message)) this.known.set(id, message)
  }
}

/** Asked of each message again and again: `greaterThan` would subtract each time. */
export const isAtServer = ({ messageUid }: Message) => messageUid.isPositive() && !messageUid.isZero()

const isOnWay = ({ status }: Message) => status === MessageStatus.Sending

/** What is on its way stands at the end, everything else in its time. */
function placeOf(message: Message, list: Message[]) {
  if (isOnWay(message)) return list.length
  return list.findLastIndex((one) => !isOnWay(one) && one.timestamp <= message.timestamp) + 1
}

function isSame(a: Message, b: Message) {
  return (
    a.status === b.status &&
    a.messageUid.equals(b.messageUid) &&
    a.timestamp === b.timestamp &&
    JSON.stringify(a.content) === JSON.stringify(b.content)
  )
}

/** A message is known by its local id, by the server's, and a text that is being written by its stream. */
function idsOf(message: Message) {
  const { messageId, messageUid, messageContent } = message
  const ids: (string | number)[] = []
  if (messageId) ids.push(messageId)
  if (isAtServer(message)) ids.push(`uid ${messageUid.high} ${messageUid.low}`)
  const { type, streamId } = messageContent as { type: number; streamId?: string }
  if (type === Streaming_Text_Generating || type === Streaming_Text_Generated) ids.push(`stream ${streamId}`)
  return ids
}
