import type { ConversationKey, MessageRow } from './protocol'

/** how many messages of one conversation stay in memory, the newest */
const HELD = 200
/** how many others do: those that were read or changed last */
const OTHERS = 1000

export const conversationId = ({ type, target, line }: ConversationKey) => `${type}:${line}:${target}`

/** The id by which this phone knows a message: the key under which its user sent it, else the uid. */
export const localId = (row: MessageRow) => row.key || row.uid

/**
 * The newest messages of each conversation, without a hole, and some older ones that can be asked for one by
 * one. Keys and uids are numbers of different size, so both lead to a message.
 */
export class HeldMessages {
  private newest = new Map<string, MessageRow[]>()
  private byId = new Map<number, MessageRow>()
  private others = new Map<number, MessageRow>()

  get(id: number): MessageRow | undefined {
    return this.byId.get(id) ?? this.others.get(id)
  }

  /** The newest messages of a conversation, oldest first. */
  of(conversation: string): readonly MessageRow[] {
    return this.newest.get(conversation) ?? []
  }

  /** A message that is newer than all, or a new form of one that is held. */
  put(row: MessageRow) {
    const id = conversationId(row.conversation)
    let rows = this.newest.get(id)
    if (!rows) this.newest.set(id, (rows = []))
    let place = rows.length
    while (place > 0 && rows[place - 1]!.uid > row.uid) place--
    if (rows[place - 1]?.uid === row.uid) rows[place - 1] = row
    else if (place > 0 || rows.length === 0) rows.splice(place, 0, row)
    else return this.remember(row)
    this.index(row)
    if (rows.length > HELD) this.forget(rows.shift()!)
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

const idsOf = (row: MessageRow) => (row.key ? [row.uid, row.key] : [row.uid])
