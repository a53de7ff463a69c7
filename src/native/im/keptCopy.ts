import { type KeyValueStore, SPARE } from '@/base/platformStore'
import { conversationId, type State, whole } from './protocol'

/** Changes with the rows: what was kept in another form is of no use. */
const FORM = 1
const BOXES = 64
const HEAD = `${SPARE}im`

/**
 * What the phone knows, as it lies there while the app is closed: in the words in which the server tells all of it. Rows
 * are put into boxes by whom or what they are about, and only a box in which something is new is written again.
 */
export class KeptCopy {
  /** as it was read or written last */
  private last: State | undefined

  constructor(private storage: KeyValueStore) {}

  /** Nothing when it was kept for somebody else, or in another form; fails when it can't be read. */
  read(owner: string): State | undefined {
    const head = JSON.parse(String(this.storage.get(HEAD)))
    if (head?.form !== FORM || head.owner !== owner) return undefined
    const boxes = Array.from({ length: BOXES }, (_, i) => this.storage.get(placeOf(i)))
    return (this.last = whole(JSON.parse(`[${boxes.filter(Boolean)}]`), head))
  }

  write(owner: string, state: State) {
    // There was no room for it.
    if (this.last && !this.storage.get(HEAD)) return
    const before = this.last && inBoxes(this.last)
    inBoxes(state).forEach(({ lists, content }, i) => {
      const known = before?.[i]!.content
      if (known?.length === content.length && content.every((row, n) => row === known[n])) return
      this.storage.set(placeOf(i), JSON.stringify(lists))
    })
    this.last = state
    const lists = Object.entries(state).filter(([, value]) => Array.isArray(value))
    const empty = Object.fromEntries(lists.map(([kind]) => [kind, []]))
    this.storage.set(HEAD, JSON.stringify({ form: FORM, owner, ...state, ...empty }))
  }

  forget() {
    this.last = undefined
    for (const key of this.storage.keys()) if (key.startsWith(HEAD)) this.storage.remove(key)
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
