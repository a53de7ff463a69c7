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
  const written = unsent.filter((one) => !isOnWay(one)).sort((a, b) => a.timestamp - b.timestamp)
  const list: M[] = []
  let next = 0
  for (const one of saved) {
    while (written[next] && written[next]!.timestamp < one.timestamp) list.push(written[next++]!)
    list.push(one)
  }
  return [...list, ...written.slice(next), ...unsent.filter(isOnWay)]
}
