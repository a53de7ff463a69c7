import {
  type ConversationKey,
  type DeletedRow,
  type MessageRow,
  NEWEST_MESSAGES,
  type State,
} from './protocol'

/** how many messages of one conversation stay in memory, the newest */
const HELD = 200
/** how many others do: those that were read or changed last */
const OTHERS = 1000

export const conversationId = ({ type, target, line }: ConversationKey) => `${type}:${line}:${target}`

/** A conversation as the app hands it over, which may carry more. */
export const keyOf = ({ type, target, line }: ConversationKey): ConversationKey => ({ type, target, line })

/** The id by which this phone knows a message: the key under which its user sent it, else the uid. */
export const localId = (row: MessageRow) => row.key || row.uid

export interface Arrivals {
  /** messages that are new here */
  arrived: MessageRow[]
  /** messages whose content has changed */
  changed: MessageRow[]
  deleted: number[]
}

/**
 * The newest messages of each conversation, without a hole, and some older ones that can be asked for one by
 * one. Keys and uids are numbers of different size, so both lead to a message.
 */
export class HeldMessages {
  private newest = new Map<string, MessageRow[]>()
  private byId = new Map<number, MessageRow>()
  private others = new Map<number, MessageRow>()
  /** conversations of which all messages are here */
  private whole = new Set<string>()
  private lastUid = 0

  get(id: number): MessageRow | undefined {
    return this.byId.get(id) ?? this.others.get(id)
  }

  /** The newest messages of a conversation, oldest first. */
  of(conversation: string): readonly MessageRow[] {
    return this.newest.get(conversation) ?? []
  }

  isWhole(conversation: string) {
    return this.whole.has(conversation)
  }

  /**
   * Takes over what the server tells. It tells of messages in their order, so one that is older than the last
   * and not held has been here before.
   */
  take(rows: (MessageRow | DeletedRow)[]): Arrivals {
    const arrivals: Arrivals = { arrived: [], changed: [], deleted: [] }
    const last = this.lastUid
    for (const row of rows) {
      const held = this.get(row.uid)
      if (row.gone) {
        if (held) this.remove(held)
        arrivals.deleted.push(row.uid)
      } else if (held) {
        if (held.v >= row.v) continue
        this.put(row)
        arrivals.changed.push(row)
      } else if (row.uid > last) {
        this.lastUid = Math.max(this.lastUid, row.uid)
        this.put(row)
        arrivals.arrived.push(row)
      } else if (row.v > row.uid) {
        this.remember(row)
        arrivals.changed.push(row)
      }
    }
    return arrivals
  }

  put(row: MessageRow) {
    const id = conversationId(row.conversation)
    let rows = this.newest.get(id)
    if (!rows) this.newest.set(id, (rows = []))
    let place = rows.length
    while (place > 0 && rows[place - 1]!.uid > row.uid) place--
    if (rows[place - 1]?.uid === row.uid) rows[place - 1] = row
    else if (place > 0 || !rows.length || this.whole.has(id)) rows.splice(place, 0, row)
    else return this.remember(row)
    for (const each of idsOf(row)) {
      this.byId.set(each, row)
      this.others.delete(each)
    }
    if (rows.length > HELD) {
      this.forget(rows.shift()!)
      this.whole.delete(id)
    }
  }

  /** Goes on from the newest messages of each conversation, as they come when the phone connects. */
  startOver({ conversations, messages }: Pick<State, 'conversations' | 'messages'>) {
    const newest = new Map<string, MessageRow[]>()
    for (const { conversation, gone } of conversations)
      if (!gone) newest.set(conversationId(conversation), [])
    for (const row of messages) if (!row.gone) newest.get(conversationId(row.conversation))?.push(row)
    for (const id of this.newest.keys()) if (!newest.has(id)) this.fill(id, [], false)
    for (const [id, rows] of newest) this.fill(id, rows, rows.length < NEWEST_MESSAGES)
  }

  /** Begins a conversation anew with its newest messages; `whole`: there are no others. */
  fill(conversation: string, rows: MessageRow[], whole: boolean) {
    const before = this.newest.get(conversation) ?? []
    this.newest.delete(conversation)
    this.whole.delete(conversation)
    for (const row of before) this.forget(row)
    for (const row of rows) this.put(row)
    for (const row of before) this.remember(row)
    if (whole) this.whole.add(conversation)
  }

  /** Keeps a message from further up at hand. */
  remember(row: MessageRow) {
    if (this.byId.has(row.uid)) return
    for (const id of idsOf(row)) {
      this.others.delete(id)
      this.others.set(id, row)
    }
    for (const id of this.others.keys()) {
      if (this.others.size <= OTHERS) break
      this.others.delete(id)
    }
  }

  remove(row: MessageRow) {
    const rows = this.newest.get(conversationId(row.conversation)) ?? []
    const place = rows.findIndex(({ uid }) => uid === row.uid)
    if (place >= 0) rows.splice(place, 1)
    this.forget(row)
  }

  clear() {
    for (const part of [this.newest, this.byId, this.others, this.whole]) part.clear()
    this.lastUid = 0
  }

  private forget(row: MessageRow) {
    for (const id of idsOf(row)) {
      this.byId.delete(id)
      this.others.delete(id)
    }
  }
}

const idsOf = (row: MessageRow) => (row.key ? [row.uid, row.key] : [row.uid])
