import { logAt } from '@/base/log'
import { conversationId, type State, whole } from './protocol'
import type { Transport } from './transport'

/** Changes with the rows: what was kept in another form is of no use. */
const FORM = 1
const HEAD = 'im'
/** So many rows lie together: browsers read few large texts sooner than many small ones. */
const ROWS = 400

/** It is written once nothing has come for a moment, and in a busy hour once in a while. */
const MOMENT = 1000
const WHILE = 20_000

interface Ends {
  transport: Pick<Transport, 'shelf' | 'whenFree' | 'onLeave' | 'overHttp'>
  /** What the phone knows now, if it knows anything. */
  present(): State | undefined
  /** What it knows now is being written; hears when that is on the disk. */
  writing(): () => void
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
  private hasRoom = true

  constructor(private ends: Ends) {
    ends.transport.onLeave(() => this.due && void this.write())
  }

  /** Nothing when it was kept for somebody else, or in another form; fails when it can't be read. */
  async read(userId: string): Promise<State | undefined> {
    const { shelf, overHttp } = this.ends.transport
    // Without the module a phone has settings that the server doesn't know.
    this.form = `${FORM} ${overHttp ? 'http' : 'im'} ${userId}`
    const texts = await shelf.read()
    const { form, boxes, state } = JSON.parse(texts.get(HEAD) ?? '{}')
    if (form !== this.form) return undefined
    const parts = Array.from({ length: boxes }, (_, i) => JSON.parse(texts.get(nameOf(i))!))
    return (this.last = whole(parts, state))
  }

  writeSoon() {
    const { since = Date.now(), timer } = this.due ?? {}
    clearTimeout(timer)
    const write = () => this.ends.transport.whenFree(() => void this.write())
    this.due = { since, timer: setTimeout(write, Math.min(MOMENT, since + WHILE - Date.now())) }
  }

  /** Whoever finds the phone now finds no messages on it. */
  forget() {
    this.last = undefined
    this.ends.transport.shelf.clear().catch((error) => logAt('error', __AT__, 'the copy stays', error))
  }

  private async write() {
    clearTimeout(this.due?.timer)
    this.due = undefined
    const state = this.ends.present()
    if (!state) return
    const written = this.ends.writing()
    if (this.hasRoom) await this.put(state)
    written()
  }

  /** Without room there is none until the app's next start, which then fetches everything anew. */
  private async put(state: State) {
    const { shelf } = this.ends.transport
    const texts = this.newIn(state)
    this.last = state
    await shelf.put(texts).catch((error) => {
      logAt('warn', __AT__, 'there is no room for the copy', error)
      this.hasRoom = false
      this.forget()
    })
  }

  private newIn(state: State) {
    const boxes = inBoxes(state)
    const before = this.last && inBoxes(this.last)
    const head = Object.entries(state).map(([kind, value]) => [kind, Array.isArray(value) ? [] : value])
    const texts = new Map<string, string>()
    texts.set(HEAD, JSON.stringify({ form: this.form, boxes: boxes.length, state: Object.fromEntries(head) }))
    boxes.forEach(({ lists, content }, i) => {
      const known = before?.length === boxes.length ? before[i]!.content : undefined
      const isSame = known?.length === content.length && content.every((row, n) => row === known[n])
      if (!isSame) texts.set(nameOf(i), JSON.stringify(lists))
    })
    return texts
  }
}

const nameOf = (box: number) => `${HEAD} ${box}`

function inBoxes(state: State) {
  const all = Object.entries(state).filter(([, rows]) => Array.isArray(rows))
  const count = all.reduce((sum, [, rows]) => sum + rows.length, 0)
  // Seldom another number than before: then all are written again.
  const boxes = Array.from({ length: 2 ** Math.floor(Math.log2(Math.max(1, count / ROWS))) }, () => ({
    lists: {} as Record<string, unknown[]>,
    /** all that is in them: rows are replaced when they change */
    content: [] as unknown[],
  }))
  for (const [kind, rows] of all) {
    for (const row of rows) {
      const { lists, content } = boxes[numberOf(row) % boxes.length]!
      ;(lists[kind] ??= []).push(row)
      content.push(kind === 'joined' ? conversationId(row) : row)
    }
  }
  return boxes
}

/** The same for all that is about the same. */
function numberOf({ conversation, groupId, channelId, target, uid, key }: Record<string, any>) {
  const about = String(conversation?.target ?? groupId ?? channelId ?? target ?? uid ?? key)
  let number = 0
  for (let i = Math.max(0, about.length - 4); i < about.length; i++) number = 7 * number + about.charCodeAt(i)
  return number
}
