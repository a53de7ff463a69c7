import { SPARE } from '@/base/platformStore'
import { conversationId, type State, whole } from './protocol'
import type { Transport } from './transport'

/** Changes with the rows: what was kept in another form is of no use. */
const FORM = 1
const BOXES = 64
const HEAD = `${SPARE}im`

/** It is written once nothing has come for a moment, and in a busy hour once in a while. */
const MOMENT = 1000
const WHILE = 20_000

interface Ends {
  transport: Pick<Transport, 'storage' | 'whenFree' | 'onLeave' | 'overHttp'>
  /** What the phone knows now, if it knows anything. */
  present(): State | undefined
  /** What is stored here goes to the disk together with it. */
  written(): void
}

/**
 * What the phone knows, as it lies there while the app is closed: in the words in which the server tells all of it. Rows
 * are put into boxes by whom or what they are about, and only a box in which something is new is written again.
 */
export class KeptCopy {
  private form = ''
  /** as it was read or written last */
  private last: State | undefined
  private due?: { since: number; timer: ReturnType<typeof setTimeout> }

  constructor(private ends: Ends) {
    ends.transport.onLeave(() => this.due && this.write())
  }

  /** Nothing when it was kept for somebody else, or in another form; fails when it can't be read. */
  read(userId: string): State | undefined {
    const { storage, overHttp } = this.ends.transport
    // Without the module a phone has settings that the server doesn't know.
    this.form = `${FORM} ${overHttp ? 'http' : 'im'} ${userId}`
    const head = JSON.parse(String(storage.get(HEAD)))
    if (head?.form !== this.form) return undefined
    const boxes = Array.from({ length: BOXES }, (_, i) => storage.get(placeOf(i)))
    return (this.last = whole(JSON.parse(`[${boxes.filter(Boolean)}]`), head.state))
  }

  writeSoon() {
    const { since = Date.now(), timer } = this.due ?? {}
    clearTimeout(timer)
    const write = () => this.ends.transport.whenFree(() => this.write())
    this.due = { since, timer: setTimeout(write, Math.min(MOMENT, since + WHILE - Date.now())) }
  }

  forget() {
    const { storage } = this.ends.transport
    this.last = undefined
    for (const key of storage.keys()) if (key.startsWith(HEAD)) storage.remove(key)
    this.ends.written()
  }

  private write() {
    clearTimeout(this.due?.timer)
    this.due = undefined
    const state = this.ends.present()
    const hadNoRoom = this.last && !this.ends.transport.storage.get(HEAD)
    if (state && !hadNoRoom) this.put(state)
    this.ends.written()
  }

  private put(state: State) {
    const { storage } = this.ends.transport
    const before = this.last && inBoxes(this.last)
    inBoxes(state).forEach(({ lists, content }, i) => {
      const known = before?.[i]!.content
      if (known?.length === content.length && content.every((row, n) => row === known[n])) return
      storage.set(placeOf(i), JSON.stringify(lists))
    })
    this.last = state
    const empty = Object.entries(state).map(([kind, value]) => [kind, Array.isArray(value) ? [] : value])
    storage.set(HEAD, JSON.stringify({ form: this.form, state: Object.fromEntries(empty) }))
  }
}

const placeOf = (box: number) => `${HEAD}:${box}`

function inBoxes(state: State) {
  const boxes = Array.from({ length: BOXES }, () => ({
    lists: {} as Record<string, unknown[]>,
    /** all that is in them: rows are replaced when they change */
    content: [] as unknown[],
  }))
  for (const [kind, rows] of Object.entries(state)) {
    if (!Array.isArray(rows)) continue
    for (const row of rows) {
      const { lists, content } = boxes[boxOf(row)]!
      ;(lists[kind] ??= []).push(row)
      content.push(kind === 'joined' ? conversationId(row) : row)
    }
  }
  return boxes
}

function boxOf({ conversation, groupId, channelId, target, uid, key }: Record<string, any>) {
  const about = String(conversation?.target ?? groupId ?? channelId ?? target ?? uid ?? key)
  let number = 0
  for (let i = Math.max(0, about.length - 4); i < about.length; i++) number = 7 * number + about.charCodeAt(i)
  return number % BOXES
}
