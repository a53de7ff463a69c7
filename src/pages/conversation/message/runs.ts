import { MessageContentType, NotificationMessageContent } from '@/cvk'
import type { ListedMessage } from '@/store'

/** After so many messages of one person the portrait comes again: else nobody sees whose they are. */
const LONG = 8

/** Messages that begin a new run although their sender has just spoken. They go on doing so while the list grows. */
const beginning = new WeakSet<ListedMessage>()

/** Breaks long runs, before they are drawn. */
export function breakRuns(messages: ListedMessage[]) {
  let length = 0
  messages.forEach((message, place) => {
    length = place && isOneGo(messages[place - 1]!, message) ? length + 1 : 1
    if (length <= LONG) return
    beginning.add(message)
    length = 1
  })
}

/** What somebody says in one go stands together, under one portrait. */
export function isOneGo(first: ListedMessage, next: ListedMessage) {
  return first.from === next.from && !next._showTime && isSaid(first) && isSaid(next) && !beginning.has(next)
}

export const isSaid = (message: ListedMessage) =>
  !(message.messageContent instanceof NotificationMessageContent) && !isCard(message)

/** What services send stands by itself. */
export const isCard = ({ messageContent: { type } }: ListedMessage) =>
  type === MessageContentType.Rich_Notification || type === MessageContentType.Articles
