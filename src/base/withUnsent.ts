interface Message {
  timestamp: number
  status: number
}

/** the same for all who list messages */
const SENDING = 0

export const isOnWay = ({ status }: Message) => status === SENDING

/**
 * Messages that the server has, with those that it doesn't have: what is on its way stands at the end, all else where it
 * was written.
 */
export function withUnsent<M extends Message>(saved: readonly M[], unsent: readonly M[]): M[] {
  const list = [...saved]
  for (const one of unsent) {
    const place = isOnWay(one) ? list.length : list.findLastIndex((other) => isEarlier(other, one)) + 1
    list.splice(place, 0, one)
  }
  return list
}

const isEarlier = (a: Message, b: Message) => !isOnWay(a) && a.timestamp <= b.timestamp
