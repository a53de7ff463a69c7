import type { Database } from 'libsql'
import type { ConversationKey, OnlineRow, Payload } from '../../src/native/im/protocol'
import type { Call, Door, Letter, Posted, Robot, Told } from './call'
import { changeConversation } from './operations/conversations'
import { post } from './posting'
import type { Window, Windows } from './windows'

/** What all operations of a server share. */
export interface Shared {
  db: Database
  windows: Windows
  watchers: Map<string, Set<string>>
  doors: Map<string, Door>
  robots: Map<string, Robot>
  /** the last uid or change number given out before this server started */
  first: number
  /** the last one given out */
  last: number
  /** conversations whose rows are to be sent */
  changed: Set<number>
}

/** An operation under way. What it has to tell waits for `speak`. */
export class Task implements Call {
  readonly db
  readonly watchers
  readonly doors
  readonly robots
  /** whether it has changed anything */
  changes = false
  private told: { userId: string; kind: keyof Told; text: string; toOthers: boolean }[] = []
  private changed: number[] = []

  constructor(
    private shared: Shared,
    readonly me: string,
    readonly key = 0,
    private window?: Window,
    readonly now = Date.now(),
  ) {
    this.db = shared.db
    this.watchers = shared.watchers
    this.doors = shared.doors
    this.robots = shared.robots
  }

  v() {
    this.changes = true
    return ++this.shared.last
  }

  isThere(userId: string) {
    return this.shared.windows.has(userId)
  }

  tell(userIds: Iterable<string>, news: Partial<Told>) {
    const there = [...userIds].filter((userId) => this.isThere(userId))
    if (!there.length) return
    for (const [kind, entries] of Object.entries(news)) {
      for (const entry of entries) {
        const text = JSON.stringify(entry)
        for (const userId of there) this.hand(userId, kind as keyof Told, text)
      }
    }
  }

  /** `toOthers`: the acting window knows it already. */
  hand(userId: string, kind: keyof Told, text: string, toOthers = false) {
    this.told.push({ userId, kind, text, toOthers })
  }

  tellConversation(id: number) {
    this.changed.push(id)
  }

  tellElsewhere(conversation: ConversationKey) {
    this.hand(this.me, 'elsewhere', JSON.stringify(conversation), true)
  }

  post(letter: Letter): Posted {
    return post(this, letter)
  }

  notice(from: string, conversation: ConversationKey, payload: Payload, to?: Iterable<string>) {
    post(this, { from, conversation, payload, to })
  }

  list(userIds: Iterable<string>, conversation: ConversationKey) {
    for (const userId of userIds) {
      changeConversation(this, userId, conversation, 'gone = 0, timestamp = ?', this.now)
    }
  }

  unlist(userIds: Iterable<string>, conversation: ConversationKey) {
    for (const userId of userIds) changeConversation(this, userId, conversation, 'gone = 1')
  }

  online(userIds: Iterable<string>): OnlineRow[] {
    return [...userIds].map((userId) => this.shared.windows.online(userId))
  }

  hasHeard(userId: string, uid: number) {
    return uid <= this.shared.first || this.shared.windows.toldUpTo(userId) >= uid
  }

  speak() {
    const { windows, changed } = this.shared
    for (const { userId, kind, text, toOthers } of this.told) {
      for (const window of windows.of(userId)) {
        if (!toOthers || window !== this.window) windows.tell(window, kind, text)
      }
    }
    for (const id of this.changed) changed.add(id)
    if (changed.size) windows.soon()
  }
}
