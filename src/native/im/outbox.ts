import { logAt } from '@/base/log'
import type { KeyValueStore } from '@/base/platformStore'
import type { Transport } from './transport'
import { conversationId } from './protocol'

/** A write that the server hasn't confirmed. */
export interface Entry {
  key: number
  op: string
  /** the first one is the conversation that the write is about, if it is about one */
  args: any[]
  /** by the server's clock */
  at: number
  /** by the phone's clock, which tells how long the write has waited, also before the server's is known */
  made?: number
  /** why the server refused it; such a message stays until the user deletes it */
  refused?: number
  /** its file has reached the server */
  hadFile?: true
}

/**
 * Writes in the order in which the user made them. They outlast a reload and signing out, and belong to one user
 * on one phone.
 */
export class Outbox {
  private entries = new Map<number, Entry>()
  private byConversation = new Map<string, Set<number>>()
  private places = new Map<number, string>()
  /** What the server has, and the phone's copy not yet: they are removed once it has them on the disk. */
  readonly answered = new Set<number>()
  private next = 0

  constructor(
    private storage: KeyValueStore,
    private name: string,
  ) {
    const numbers = this.stored().sort((a, b) => a - b)
    for (const number of numbers) {
      const place = `${name}:${number}`
      this.next = number + 1
      try {
        const entry: Entry = JSON.parse(String(storage.get(place)))
        this.keep(entry)
        this.places.set(entry.key, place)
      } catch (error) {
        logAt('error', __AT__, 'a write in the outbox cannot be read', place, error)
      }
    }
  }

  /** A snapshot, so that entries may come and go meanwhile. */
  all(): Entry[] {
    return [...this.entries.values()]
  }

  get(key: number) {
    return this.entries.get(key)
  }

  /** The writes about a conversation, by its `conversationId`. */
  about(conversation: string): Entry[] {
    const keys = this.byConversation.get(conversation)
    return keys ? [...keys].map((key) => this.entries.get(key)!) : []
  }

  conversations() {
    return this.byConversation.keys()
  }

  /** Adds an entry, or keeps a changed one. */
  put(entry: Entry) {
    if (!this.places.has(entry.key)) this.places.set(entry.key, `${this.name}:${this.next++}`)
    this.keep(entry)
    this.storage.set(this.places.get(entry.key)!, JSON.stringify(entry))
  }

  /**
   * Dates what was written before the phone knew the server's clock, which is ahead of its own by `delta`. Nothing was
   * written later than `now`: the phone's clock has been set since.
   */
  date(delta: number, now: number) {
    for (const entry of this.all()) {
      const at = Math.min(entry.at === entry.made ? entry.at + delta : entry.at, now)
      if (at !== entry.at && !entry.refused) this.put({ ...entry, at })
    }
  }

  remove(key: number) {
    const place = this.places.get(key)
    if (place) this.storage.remove(place)
    this.places.delete(key)
    this.answered.delete(key)
    return this.take(key)
  }

  /** Ends an entry, but for a new start of the app: then it is asked for again, and has the same answer. */
  settle(key: number) {
    this.answered.add(key)
    this.take(key)
  }

  private take(key: number) {
    const about = conversationOf(this.entries.get(key))
    const keys = this.byConversation.get(about)
    keys?.delete(key)
    if (!keys?.size) this.byConversation.delete(about)
    return this.entries.delete(key)
  }

  erase() {
    for (const key of this.entries.keys()) this.remove(key)
  }

  private keep(entry: Entry) {
    this.entries.set(entry.key, entry)
    const about = conversationOf(entry)
    if (about) this.byConversation.set(about, (this.byConversation.get(about) ?? new Set()).add(entry.key))
  }

  private stored() {
    const start = `${this.name}:`
    return placesUnder(this.storage, start).map((place) => Number(place.slice(start.length)))
  }
}

const START = 'im-outbox'

export const outboxOf = (transport: Transport, userId: string) =>
  new Outbox(transport.storage, `${START}:${transport.phone}:${userId}`)

/** What a user sets on a phone without the IM module, and has no way to the server, lies there. */
export const settingsPlace = (phone: string, userId: string) => `im-settings:${phone}:${userId}`

/** The text of all that waits on this phone, whoever wrote it. */
export function allWaiting({ storage, phone }: Transport) {
  return placesUnder(storage, `${START}:${phone}:`)
    .map((place) => storage.get(place))
    .join()
}

const placesUnder = (storage: KeyValueStore, start: string) =>
  storage.keys().filter((place) => place.startsWith(start))

function conversationOf(entry: Entry | undefined) {
  const about = entry?.args[0]
  return about?.target ? conversationId(about) : ''
}
