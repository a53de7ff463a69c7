declare global {
  /**
   * What pages and their openers say to each other, with the type of what goes along. A feature adds its own in a
   * file of its own: `declare global { interface PageMessages { pickedBar: Bar } }`
   */
  interface PageMessages {}
}

/** Listeners by what they hear. */
export type PageListeners = { [Name in keyof PageMessages]?: (data: PageMessages[Name]) => void }

/** What an opener and the page that it opened say to each other; objects travel as they are. */
export interface EventChannel {
  emit<Name extends keyof PageMessages>(name: Name, data: PageMessages[Name]): void
  on<Name extends keyof PageMessages>(name: Name, listener: (data: PageMessages[Name]) => void): void
  off<Name extends keyof PageMessages>(name: Name, listener?: (data: PageMessages[Name]) => void): void
}

/** What is said before anybody listens waits for the first who does. */
export function createChannel(listeners: PageListeners = {}): EventChannel {
  const heard = new Map<string, Function[]>()
  for (const [name, listener] of Object.entries<Function | undefined>(listeners)) {
    if (listener) heard.set(name, [listener])
  }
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
      for (const data of missed) listener(data as PageMessages[typeof name])
    },
    off(name, listener) {
      heard.set(name, listener ? (heard.get(name) ?? []).filter((other) => other !== listener) : [])
    },
  }
}
