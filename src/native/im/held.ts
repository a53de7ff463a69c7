import {
  conversationId,
  type ConversationKey,
  type DeletedRow,
  type MessageRow,
  type State,
} from './protocol'

/** how many messages of one conversation stay in memory, the newest */
const HELD = 200
/** how many others do: those that were read or changed last */
const OTHERS = 1000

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
  /** last messages of which only the beginning is here, by conversation */
  private cut = new Map<string, MessageRow>()
  /** conversations whose last messages were deleted, while older ones are on the server: until these have come */
  readonly emptied = new Map<string, ConversationKey>()
  private deleted = new Set<number>()
  private lastUid = 0
  /** the newest change that the last state told of */
  private told = 0

  get(id: number): MessageRow | undefined {
    return this.byId.get(id) ?? this.others.get(id)
  }

  /** The newest messages of a conversation, oldest first. */
  of(conversation: string): readonly MessageRow[] {
    return this.newest.get(conversation) ?? []
  }

  /** What a list shows of a conversation. It may be cut. */
  last(conversation: string): MessageRow | undefined {
    return this.of(conversation).at(-1) ?? this.cut.get(conversation)
  }

  isWhole(conversation: string) {
    return this.whole.has(conversation)
  }

  /** Takes over what the server tells, and answers what was new in it. */
  take(rows: (MessageRow | DeletedRow)[]): Arrivals {
    const arrivals = noArrivals()
    const last = this.lastUid
    for (const row of rows) {
      const kind = this.newsIn(row, last)
      if (row.gone) this.remove(row.uid)
      else if (kind === 'arrived') this.put(row)
      else if (kind === 'changed') this.replace(row)
      note(arrivals, kind, row)
    }
    // What was taken back before it came never came.
    if (arrivals.deleted.length)
      arrivals.arrived = arrivals.arrived.filter(({ uid }) => !arrivals.deleted.includes(uid))
    return arrivals
  }

  /** Goes on from a state, and answers what was new in it. */
  goOn({ all, newest, messages, joined, changed }: State): Arrivals {
    const arrivals = noArrivals()
    const last = this.lastUid
    const kinds = messages.map((row) => this.newsIn(row, last))
    const joining = new Set(joined.map(conversationId))
    const begun = new Set(joining)
    messages.forEach((row, i) => {
      const id = conversationId(row.conversation)
      if (!begun.has(id)) this.leaveBehind(id)
      begun.add(id)
      if (row.cut) return this.cut.set(id, row)
      this.put(row)
      note(arrivals, kinds[i], row)
    })
    if (all) this.whole = joining
    this.told = newest
    for (const row of changed) {
      const kind = this.newsIn(row, last)
      if (row.gone) this.remove(row.uid)
      else if (kind) this.replace(row)
      note(arrivals, kind, row)
    }
    return arrivals
  }

  /** What the server had read before it told of changes can be older than what is known here. */
  asKnown(rows: MessageRow[]): MessageRow[] {
    const left = rows.filter(({ uid }) => !this.deleted.has(uid))
    return left.map((row) => {
      const known = this.get(row.uid)
      return known && known.v > row.v ? known : row
    })
  }

  /** Adds what the server has before the message `edge`, which was the first one held; 0: before the end. */
  goBack(conversation: ConversationKey, edge: number, rows: MessageRow[], whole: boolean) {
    const id = conversationId(conversation)
    const held = this.of(id)
    const known = this.asKnown(rows)
    if ((held[0]?.uid ?? 0) !== edge || held.length + known.length > HELD) {
      for (const row of known) this.remember(row)
      return
    }
    this.newest.set(id, [...known, ...held])
    for (const row of known) this.index(row)
    if (whole) this.whole.add(id)
    this.cut.delete(id)
  }

  /** Puts the newest messages in the place of those held, behind which there may be a hole. */
  beginAnew(conversation: ConversationKey, rows: MessageRow[], whole: boolean) {
    const id = conversationId(conversation)
    const last = rows.at(-1)?.uid ?? 0
    const newer = this.of(id).filter(({ uid }) => uid > last)
    this.leaveBehind(id)
    this.goBack(conversation, 0, [...rows, ...newer], whole)
  }

  /** There is a hole behind these messages now. They can still be asked for one by one. */
  private leaveBehind(id: string) {
    const rows = this.newest.get(id) ?? []
    this.newest.delete(id)
    this.whole.delete(id)
    this.cut.delete(id)
    for (const row of rows) this.forget(row)
    for (const row of rows) this.remember(row)
  }

  /**
   * What a row tells that wasn't known. The server tells of messages in their order: one that is older than the
   * last and isn't held has been here before, and is news only if it was changed.
   */
  private newsIn(row: MessageRow | DeletedRow, last: number): keyof Arrivals | undefined {
    this.lastUid = Math.max(this.lastUid, row.uid)
    if (row.gone) return 'deleted'
    const held = this.get(row.uid)
    if (held) return held.v < row.v ? 'changed' : undefined
    if (row.uid > last) return 'arrived'
    return row.v > row.uid ? 'changed' : undefined
  }

  /** Adds a message that has just been written. */
  put(row: MessageRow) {
    this.lastUid = Math.max(this.lastUid, row.uid)
    const id = conversationId(row.conversation)
    let rows = this.newest.get(id)
    if (!rows) this.newest.set(id, (rows = []))
    const place = rows.findLastIndex(({ uid }) => uid < row.uid) + 1
    if (place === 0 && rows.length && !this.whole.has(id)) return this.remember(row)
    // It was sent before the connection was lost, and deleted since.
    if (row.uid <= this.told || this.deleted.has(row.uid)) return
    rows.splice(place, 0, row)
    this.index(row)
    if (rows.length > HELD) {
      this.forget(rows.shift()!)
      this.whole.delete(id)
    }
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

  remove(uid: number) {
    const row = this.get(uid) ?? [...this.cut.values()].find((cut) => cut.uid === uid)
    this.deleted.add(row?.uid ?? uid)
    if (!row) return
    const id = conversationId(row.conversation)
    const rows = this.newest.get(id)
    const place = rows?.indexOf(row) ?? -1
    if (place >= 0) rows!.splice(place, 1)
    this.forget(row)
    if (this.cut.get(id) === row) this.cut.delete(id)
    if (!this.last(id) && !this.whole.has(id)) this.emptied.set(id, row.conversation)
  }

  clear() {
    const parts = [this.newest, this.byId, this.others, this.whole, this.cut, this.emptied, this.deleted]
    for (const part of parts) part.clear()
    this.lastUid = 0
    this.told = 0
  }

  private replace(row: MessageRow) {
    const id = conversationId(row.conversation)
    const rows = this.newest.get(id) ?? []
    if (this.cut.get(id)?.uid === row.uid) this.cut.set(id, row)
    const place = rows.indexOf(this.byId.get(row.uid)!)
    if (place < 0) return this.remember(row)
    rows[place] = row
    this.index(row)
  }

  private index(row: MessageRow) {
    for (const id of idsOf(row)) {
      this.byId.set(id, row)
      this.others.delete(id)
    }
  }

  private forget(row: MessageRow) {
    for (const id of idsOf(row)) {
      this.byId.delete(id)
      this.others.delete(id)
    }
  }
}

const noArrivals = (): Arrivals => ({ arrived: [], changed: [], deleted: [] })

function note(arrivals: Arrivals, kind: keyof Arrivals | undefined, row: MessageRow | DeletedRow) {
  if (row.gone) arrivals.deleted.push(row.uid)
  else if (kind && kind !== 'deleted') arrivals[kind].push(row)
}

const idsOf = (row: MessageRow) => (row.key ? [row.uid, row.key] : [row.uid])
