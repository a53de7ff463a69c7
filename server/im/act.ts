import type { Database } from 'libsql'
import type { ConversationKey, News, OnlineRow, Payload } from '../../src/native/im/protocol'
import type { Allowance } from '../base/allowance'
import { afterCommit } from '../base/database'
import { MOST_WAITING } from '../base/sockets'
import { codes } from './codes'
import { blockerIds } from './rights'
import type { Window, Windows } from './windows'

/** What all operations of a server share. */
export interface Shared {
  db: Database
  windows: Windows
  /** of chatrooms that not everybody may enter, by their ids */
  doors: Map<string, Door>
  /** users that the server plays: what hears them */
  robots: Map<string, Robot>
  /** how many phone numbers somebody may still look up */
  lookUps: Allowance
  /** how often somebody may still reach people who aren't friends */
  approaches: Allowance
  calls?: Neighbour
  /** the last uid or change number given out before this server started */
  first: number
  /** the last one given out */
  last: number
  /** conversations whose rows are to be sent */
  changed: Set<number>
  /** how many characters phones have been told in all */
  told: number
}

/** Hears what somebody has written. */
export type Robot = (from: string, payload: Payload) => unknown

export interface Door {
  title: string
  admits(userId: string): boolean
  /** Hears what is said behind it. */
  hears?: Robot
  /** What somebody who comes in has yet to hear. */
  waiting?(userId: string): { from: string; payload: Payload }[]
}

/** Speaks with phones over their connections, beside the IM. */
export interface Neighbour {
  opened(window: Window): void
  said(window: Window, frame: unknown): void
  /** `forGood`: its user is signed off there. */
  closed(window: Window, forGood: boolean): void
  /** What these people may do has changed. */
  review(userIds: string[]): void
}

export type Told = Omit<News, 't' | 'now' | 'newest' | 'done'>

/**
 * What somebody does once, and all that the operation needs for it. It runs inside one transaction; what it has to tell
 * waits for `speak`, which comes after that.
 */
export class Act {
  readonly db
  readonly doors
  readonly robots
  readonly lookUps
  readonly approaches
  /** whether a phone has asked for it, and not the server for its own work, and it has reached no stranger yet */
  isToCount = false
  /** whether it has changed anything */
  changes = false
  private told: { userId: string; kind: keyof Told; text: string; toOthers: boolean }[] = []
  private changed: number[] = []
  private before

  constructor(
    private shared: Shared,
    /** the signed-in user, known by the token */
    readonly me: string,
    /** the key under which a client sent the operation; 0 for the server's own */
    readonly key = 0,
    private window?: Window,
    readonly now = Date.now(),
    /** when the user did it: a phone may have kept it until there was a line */
    readonly madeAt = now,
  ) {
    this.db = shared.db
    this.before = shared.told
    this.doors = shared.doors
    this.robots = shared.robots
    this.lookUps = shared.lookUps
    this.approaches = shared.approaches
  }

  /** The phone that asks, if one does. */
  get phone() {
    return this.window?.clientId ?? ''
  }

  /** The next change number, for the rows that this operation writes. */
  v() {
    this.changes = true
    return ++this.shared.last
  }

  /** of the sign-in of the phone that asks, if it is one */
  get platform() {
    return this.window?.signIn.platform
  }

  isThere(userId: string) {
    return this.shared.windows.has(userId)
  }

  /** Of whom the phone that asks hears whether they are there. */
  get watched() {
    return this.window?.watched ?? new Set<string>()
  }

  isWatchedBy(userId: string) {
    return [...this.shared.windows.of(userId)].some(({ watched }) => watched.has(this.me))
  }

  /**
   * Hands new rows to every window of these users, the acting one included, before the answer. Refuses what is more than
   * a line takes.
   */
  tell(userIds: Iterable<string>, news: Partial<Told>) {
    const there = [...userIds].filter((userId) => this.isThere(userId))
    if (!there.length) return
    for (const [kind, entries] of Object.entries(news)) {
      for (const entry of entries) {
        const text = JSON.stringify(entry)
        this.shared.told += text.length
        if (this.shared.told - this.before > MOST_WAITING) throw new Refused(codes.refused)
        for (const userId of there) this.hand(userId, kind as keyof Told, text)
      }
    }
  }

  /** `toOthers`: the acting window knows it already. */
  hand(userId: string, kind: keyof Told, text: string, toOthers = false) {
    this.told.push({ userId, kind, text, toOthers })
  }

  /** Hands the row of a conversation to its owner's windows. */
  tellConversation(id: number) {
    this.changed.push(id)
  }

  /** Has the acting user's other phones look at a conversation again. */
  tellElsewhere(conversation: ConversationKey) {
    this.hand(this.me, 'elsewhere', JSON.stringify(conversation), true)
  }

  /** What `viewer` sees of these people's phones. */
  online(viewer: string, userIds: Iterable<string>): OnlineRow[] {
    return onlineRows(this.shared, viewer, userIds)
  }

  /** Whether a phone of the user has been told of the message, or may have been. */
  hasHeard(userId: string, uid: number) {
    return uid <= this.shared.first || this.shared.windows.toldUpTo(userId) >= uid
  }

  /** These people may have lost the right to be in the call that they are in. */
  reviewCalls(userIds: string[]) {
    afterCommit(() => this.shared.calls?.review(userIds))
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

/** What `viewer` sees of these people's phones: nothing, where somebody has blocked them. */
export function onlineRows({ db, windows }: Shared, viewer: string, userIds: Iterable<string>): OnlineRow[] {
  const blockers = new Set(blockerIds(db, viewer))
  return [...userIds].map((userId) => {
    const row = windows.online(userId)
    return blockers.has(userId) ? { ...row, states: [] } : row
  })
}

/** Ends an operation with a numeric code; nothing of it stays. */
export class Refused extends Error {
  constructor(readonly code: number) {
    super(`refused: ${code}`)
  }
}

/**
 * What it changes carries a number from `act.v()`; that is how the server knows that the answer must be kept
 * for a repeat.
 */
export type Operation = (act: Act, ...args: never[]) => unknown
