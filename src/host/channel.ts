type Listener = (data: any) => void

/** What an opener and the page that it opened say to each other; objects travel as they are. */
export interface EventChannel {
  emit(name: string, data?: unknown): void
  on(name: string, listener: Listener): void
  off(name: string, listener?: Listener): void
}

/** What is said before anybody listens waits for the first who does. */
export function createChannel(listeners: Record<string, Listener> = {}): EventChannel {
  const heard = new Map<string, Listener[]>(Object.entries(listeners).map(([name, fn]) => [name, [fn]]))
  const waiting = new Map<string, unknown[]>()
  return {
    emit(name, data) {
      const present = heard.get(name)
      if (present?.length) for (const listener of present) listener(data)
      else waiting.set(name, [...(waiting.get(name) ?? []), data])
    },
    on(name, listener) {
      heard.set(name, [...(heard.get(name) ?? []), listener])
      const missed = waiting.get(name) ?? []
      waiting.delete(name)
      for (const data of missed) listener(data)
    },
    off(name, listener) {
      heard.set(name, listener ? (heard.get(name) ?? []).filter((other) => other !== listener) : [])
    },
  }
}
