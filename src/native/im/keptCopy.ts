import { logAt } from '@/base/log'
import type { Core } from './core'
import { type State, whole } from './protocol'

/** Changes with the rows: what was kept in another form is of no use. */
const FORM = 1
export const HEAD = 'im'
export const nameOf = (box: number) => `${HEAD} ${box}`

/** So long has nothing come when it is written, and the phone has nothing else to do … */
const MOMENT = 1000
/** … but it waits no longer where something comes all the time. */
const LONGEST = 20_000

/** Some of the rows, by their kinds. */
export type Box = Record<string, any[]>

/** What writes it comes later: the first list doesn't wait for that. */
let writing: typeof import('./writeCopy') | undefined

/** What the phone knows, as it lies there while the app is closed: in the words in which the server tells all of it. */
export class KeptCopy {
  form = ''
  /** as it was read or written last */
  last: Box[] | undefined
  /** Without room there is no copy until the app's next start, which then fetches everything anew. */
  hasRoom = true
  due?: ReturnType<typeof setTimeout>
  private latest = 0

  constructor(readonly core: Core) {
    core.transport.onLeave(() => this.due && void writing?.writeCopy(this))
  }

  /** Nothing when it was kept for somebody else, or in another form; fails when it can't be read. */
  async read(userId: string): Promise<State | undefined> {
    const { shelf, overHttp } = this.core.transport
    // Without the module a phone has settings that the server doesn't know.
    this.form = `${FORM} ${overHttp ? 'http' : 'im'} ${userId}`
    const texts = await shelf.read()
    const { form, boxes, state } = JSON.parse(texts.get(HEAD) ?? '{}')
    if (form !== this.form) return undefined
    this.last = Array.from({ length: boxes }, (_, i) => JSON.parse(texts.get(nameOf(i))!))
    return whole(this.last, state)
  }

  writeSoon() {
    const now = Date.now()
    if (!this.due) this.latest = now + LONGEST
    clearTimeout(this.due)
    const write = () => this.core.transport.whenFree(() => void this.write())
    this.due = setTimeout(write, Math.min(MOMENT, this.latest - now))
  }

  /** Whoever finds the phone now finds no messages on it. */
  forget() {
    this.last = undefined
    this.core.transport.shelf.clear().catch((error) => logAt('error', __AT__, 'the copy stays', error))
  }

  private async write() {
    try {
      writing ??= await import('./writeCopy')
      await writing.writeCopy(this)
    } catch (error) {
      logAt('warn', __AT__, 'the copy is kept later', error)
    }
  }
}
