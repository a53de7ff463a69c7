import { logAt } from '@/base/log'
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
  /** what the phone has yet to keep as it is now */
  private changed = new Set<number>()
  private next = 0

  constructor(
    private transport: Pick<Transport, 'storage' | 'notKept'>,
    private name: string,
  ) {
    const { storage } = transport
    const numbers = this.stored().sort((a, b) => a - b)
    for (const number of numbers) {
      const place = `${name}:${number}`
      this.next = number + 1
      try {
        const entry: Entry = JSON.parse(storage.getItem(place)!)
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
    this.changed.add(entry.key)
    this.write()
  }

  remove(key: number) {
    const place = this.places.get(key)
    if (place) this.transport.storage.removeItem(place)
    this.changed.delete(key)
    this.write()
    this.places.delete(key)
    const about = conversationOf(this.entries.get(key))
    const keys = this.byConversation.get(about)
    keys?.delete(key)
    if (!keys?.size) this.byConversation.delete(about)
    return this.entries.delete(key)
  }

  erase() {
    for (const key of this.entries.keys()) this.remove(key)
  }

  /** What there was no room for is tried again with each change. */
  private write() {
    for (const key of this.changed) {
      try {
        this.transport.storage.setItem(this.places.get(key)!, JSON.stringify(this.entries.get(key)))
        this.changed.delete(key)
      } catch (error) {
        this.transport.notKept(error)
      }
    }
  }

  private keep(entry: Entry) {
    this.entries.set(entry.key, entry)
    const about = conversationOf(entry)
    if (about) this.byConversation.set(about, (this.byConversation.get(about) ?? new Set()).add(entry.key))
  }

  private stored() {
    const start = `${this.name}:`
    return placesUnder(this.transport.storage, start).map((place) => Number(place.slice(start.length)))
  }
}

const START = 'im-outbox'

export const outboxOf = (transport: Transport, userId: string) =>
  new Outbox(transport, `${START}:${transport.phone}:${userId}`)

/** The text of all that waits on this phone, whoever wrote it. */
export function allWaiting({ storage, phone }: Transport) {
  return placesUnder(storage, `${START}:${phone}:`)
    .map((place) => storage.getItem(place))
    .join()
}

function placesUnder(storage: Transport['storage'], start: string) {
  const places = Array.from({ length: storage.length }, (_, i) => storage.key(i)!)
  return places.filter((place) => place.startsWith(start))
}

function conversationOf(entry: Entry | undefined) {
  const about = entry?.args[0]
  return about?.target ? conversationId(about) : ''
}
