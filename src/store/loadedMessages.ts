import { shallowReactive } from 'vue'
import { isOnWay, withUnsent } from '@/base/withUnsent'
import { type Message, MessageContentType } from '@/cvk'
import { SILENCE } from './messages'
import type { ListedMessage } from './records'

const { Streaming_Text_Generating, Streaming_Text_Generated } = MessageContentType

/** What is loaded of one conversation. */
export class LoadedMessages {
  /** as it shows, oldest first */
  list: ListedMessage[] = []
  /** a stretch of what the server has, without holes */
  private saved: ListedMessage[] = []
  /** what it doesn't have, in all of the conversation */
  private others: ListedMessage[] = []
  private known = new Map<string | number, ListedMessage>()
  /** when the message ahead of the stretch was written; 0 when there is none */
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
    return this.saved.at(-1)
  }

  get oldest() {
    return this.saved[0]
  }

  /** Whether messages may be missing between these and a page of newer ones. */
  isApartFrom(page: Message[]) {
    const first = page.find(isAtServer)
    return !!first && !!this.newest?.messageUid.lessThan(first.messageUid)
  }

  /** Shows a text while it is being written, from its first words on in one place. */
  write(message: Message) {
    const known = this.find(message)
    // What is finished came first.
    if (known && isAtServer(known)) return
    const text = this.take(Object.assign(message, { timestamp: (known ?? message).timestamp }))
    if (!this.others.includes(text)) this.others = [...this.others, text]
    this.show()
  }

  /** Takes over what became of a message. Where one stands that the server has just got, its page tells. */
  update(message: Message) {
    const known = this.find(message)
    if (known && isAtServer(known) === isAtServer(message)) this.take(message)
  }

  /**
   * Puts in a stretch of the conversation. It has all that the server has from its first message to its last, or to
   * the end: what else was loaded there is gone. The end also has all that the server doesn't have. `before` is when
   * the message ahead of it was written.
   */
  merge(page: Message[], before = 0, isEnd = false) {
    const taken = page.map((message) => this.take(message))
    const stretch = taken.filter(isAtServer)
    const [first, last] = [stretch[0], stretch.at(-1)].map((message) => message?.messageUid)
    const older = this.saved.filter((one) => !first || one.messageUid.lessThan(first))
    const newer = this.saved.filter((one) => !isEnd && last && one.messageUid.greaterThan(last))
    // Ahead of what is loaded there may be nothing any more.
    if (!older.length || !(first || isEnd)) this.before = before
    this.saved = [...older, ...stretch, ...newer]
    const others = isEnd ? [...taken, ...this.others.filter(isBeingWritten)] : this.others
    this.others = others.filter((one) => !isAtServer(one))
    this.show()
  }

  replace(page: Message[], before = 0) {
    this.known.clear()
    this.saved = this.others = []
    this.merge(page, before, true)
  }

  remove(which: (message: ListedMessage) => boolean) {
    const stays = (message: ListedMessage) => !which(message)
    this.saved = this.saved.filter(stays)
    this.others = this.others.filter(stays)
    this.show()
  }

  private show() {
    // What was written before all that is loaded comes with what stood around it.
    const beside = this.others.filter((one) => isOnWay(one) || one.timestamp >= this.before)
    this.list = withUnsent(this.saved, beside)
    this.known.clear()
    for (const message of [...this.saved, ...this.others]) this.index(message)
    let { before } = this
    for (const message of this.list) {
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

const isBeingWritten = ({ messageContent: { type } }: Message) => type === Streaming_Text_Generating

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
