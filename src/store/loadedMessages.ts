import { shallowReactive } from 'vue'
import { Long, type Message, MessageContentType, MessageStatus } from '@/cvk'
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

  /** Takes in a message that has just been written. False: it was there, and is now as given. */
  add(message: Message) {
    const known = this.find(message)
    if (known) this.renew(known, message)
    else this.put(this.take(message))
    return !known
  }

  /** Takes over what became of a message: sent, failed, recalled, changed. */
  update(message: Message) {
    const known = this.find(message)
    if (!known) return
    const { status } = known
    this.renew(known, message)
    if (known.status === status) return
    this.list.splice(this.list.indexOf(known), 1)
    this.put(known)
  }

  /**
   * Puts in a stretch of the conversation. It has all that the server has from its first message to its last:
   * what else was loaded between them is gone, and what was loaded after them when they are the newest.
   * `before` is when the message ahead of them was written.
   */
  merge(page: Message[], before = 0, areNewest = false) {
    if (!page.length) return
    const older = this.list.filter((message) => comesBefore(message, page[0]))
    const last = page.at(-1)!
    const newer = areNewest ? [] : this.list.filter((message) => comesBefore(last, message))
    const own = this.list.filter((message) => !isAtServer(message))
    this.join(older, page, newer, before)
    for (const message of own) if (!this.find(message)) this.put(this.take(message))
  }

  replace(page: Message[], before = 0) {
    this.join([], page, [], before)
  }

  /** The newest message that the server knows, by its uid; 0 without any. */
  get edge() {
    return this.list.findLast(isAtServer)?.messageUid ?? Long.ZERO
  }

  remove(which: (message: ListedMessage) => boolean) {
    const left = this.list.filter((message) => !which(message))
    if (left.length < this.list.length) this.reset(left)
  }

  private join(older: ListedMessage[], page: Message[], newer: ListedMessage[], before: number) {
    const own = page.map((message) => {
      const known = this.find(message)
      return known ? this.renew(known, message) : this.take(message)
    })
    if (!older.length) this.before = before
    // The server may have had one for long that was still on its way here.
    const moved = new Set(own)
    const ahead = older.filter((message) => !moved.has(message))
    this.reset([...ahead, ...own, ...newer.filter((message) => !moved.has(message))])
    for (let place = ahead.length; place <= ahead.length + own.length; place++) this.time(place)
  }

  private reset(list: ListedMessage[]) {
    this.list = list
    this.known.clear()
    for (const message of list) this.index(message)
  }

  private take(message: Message) {
    const listed = shallowReactive(this.decorate(message))
    this.index(listed)
    return listed
  }

  private renew(known: ListedMessage, message: Message) {
    if (!isSame(known, message)) {
      Object.assign(known, this.decorate(message))
      this.index(known)
    }
    return known
  }

  private index(message: ListedMessage) {
    for (const id of idsOf(message)) this.known.set(id, message)
  }

  private put(message: ListedMessage) {
    let place = this.list.length
    while (place > 0 && comesBefore(message, this.list[place - 1])) place--
    if (isAtServer(message) && this.isAhead(place)) return this.leaveOut(message)
    this.list.splice(place, 0, message)
    this.time(place)
    this.time(place + 1)
  }

  /** Whether other messages that aren't loaded may stand between the place and the first one that is. */
  private isAhead(place: number) {
    return this.before > 0 && place <= this.list.findIndex(isAtServer)
  }

  /** It comes with its page. */
  private leaveOut(message: ListedMessage) {
    for (const id of idsOf(message)) this.known.delete(id)
  }

  private time(place: number) {
    const message = this.list[place]
    if (!message) return
    const before = place ? this.list[place - 1].timestamp : this.before
    message._showTime = before > 0 && message.timestamp - before > SILENCE
  }
}

export const isAtServer = ({ messageUid }: Message) => messageUid.greaterThan(0)

/** The server numbers messages in their order. Those on their way stand at the end, failed ones in their time. */
function comesBefore(a: Message, b: Message) {
  if (isAtServer(a) && isAtServer(b)) return a.messageUid.lessThan(b.messageUid)
  if (isOnWay(a) !== isOnWay(b)) return isOnWay(b)
  return a.timestamp < b.timestamp
}

const isOnWay = (message: Message) => !isAtServer(message) && message.status === MessageStatus.Sending

function isSame(a: Message, b: Message) {
  return (
    a.status === b.status &&
    a.messageUid.equals(b.messageUid) &&
    a.timestamp === b.timestamp &&
    JSON.stringify(a.content) === JSON.stringify(b.content)
  )
}

/** A message is known by its local id, by the server's, and a text that is being written by its stream. */
function idsOf({ messageId, messageUid, messageContent }: Message) {
  const ids: (string | number)[] = []
  if (messageId) ids.push(messageId)
  if (messageUid.greaterThan(0)) ids.push(`uid ${messageUid.high} ${messageUid.low}`)
  const { type, streamId } = messageContent as { type: number; streamId?: string }
  if (type === Streaming_Text_Generating || type === Streaming_Text_Generated) ids.push(`stream ${streamId}`)
  return ids
}
