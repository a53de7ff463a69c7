import { logAt } from '@/base/log'
import type { Copy } from './copy'
import { type State, whole } from './protocol'
import type { Transport } from './transport'

/** Changes with the rows: what was kept in another form is of no use. */
const FORM = 1
export const HEAD = 'im'
export const nameOf = (box: number) => `${HEAD} ${box}`

/** So long has nothing come when it is written, and the phone has nothing else to do … */
const MOMENT = 1000
/** … but it waits no longer where something comes all the time. */
const LONGEST = 20_000

interface Ends {
  transport: Pick<Transport, 'shelf' | 'whenFree' | 'onLeave' | 'overHttp'>
  copy: Copy
  /** How far the copy goes, if the phone knows anything and waits for nothing that belongs to it. */
  present(): Pick<State, 'newest' | 'data'> | undefined
  /** It is being written; hears when it is on the disk. */
  writing(): () => void
}

/** What writes it comes later: the first list doesn't wait for that. */
let keeping: typeof import('./keepCopy') | undefined

/** What the phone knows, as it lies there while the app is closed: in the words in which the server tells all of it. */
export class KeptCopy {
  form = ''
  /** as it was read or written last */
  last: State | undefined
  due?: ReturnType<typeof setTimeout>
  private latest = 0

  constructor(readonly ends: Ends) {
    ends.transport.onLeave(() => this.due && void keeping?.keepCopy(this))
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
    const now = Date.now()
    if (!this.due) this.latest = now + LONGEST
    clearTimeout(this.due)
    const write = () => this.ends.transport.whenFree(() => void this.write())
    this.due = setTimeout(write, Math.min(MOMENT, this.latest - now))
  }

  /** Whoever finds the phone now finds no messages on it. */
  forget() {
    this.last = undefined
    this.ends.transport.shelf.clear().catch((error) => logAt('error', __AT__, 'the copy stays', error))
  }

  private async write() {
    try {
      keeping ??= await import('./keepCopy')
      await keeping.keepCopy(this)
    } catch (error) {
      logAt('warn', __AT__, 'the copy is kept later', error)
    }
  }
}
