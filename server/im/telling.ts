import { randomUUID } from 'node:crypto'
import type { Database } from 'libsql'
import type { Hello } from '../../src/native/im/protocol'
import { stateFrames } from './state'
import type { Window } from './windows'

/** So many parts of a state are on their way at once: a phone far away needn't wait for each of them. */
const AHEAD = 10
/** So many phones can come back for the rest of theirs. */
const MOST = 100

/** A state on its way to a phone. */
export class Telling {
  readonly id = randomUUID()
  wasCut = false
  private frames: Iterator<string, string>
  private isWhole = false
  /** what the phone has yet to confirm, and how much of it has gone out over the present line */
  private open: string[] = []
  private sent = 0
  private confirmed = 0

  /** Tells of all changes after `seen` and up to `newest`. */
  constructor(
    db: Database,
    readonly userId: string,
    seen: number | undefined,
    readonly newest: number,
  ) {
    this.frames = stateFrames(db, userId, seen, newest, this.id)
  }

  /** Sends what may go out now. Answers whether that was all there is to tell. */
  goOn({ socket }: Window) {
    while (this.sent < AHEAD) {
      if (this.sent === this.open.length) {
        if (this.isWhole) break
        const { done, value } = this.frames.next()
        this.isWhole = !!done
        this.open.push(value)
      }
      socket.send(this.open[this.sent++]!)
    }
    // Behind this comes what came about before the phone was back.
    return this.isWhole && !this.wasCut
  }

  /** The phone has one more frame. Answers whether it has all. */
  confirm() {
    if (this.sent) {
      this.open.shift()
      this.sent--
      this.confirmed++
    }
    return this.isWhole && !this.open.length
  }

  /** Goes on over another line behind the first `parts`, if it can. */
  comeBack(parts: number) {
    const further = parts - this.confirmed
    if (!(further >= 0 && further <= this.open.length)) return false
    this.open.splice(0, further)
    this.confirmed = parts
    this.sent = 0
    return (this.wasCut = true)
  }
}

/** Tells phones their states. What one has confirmed counts, also when its line is cut again and again. */
export class Tellings {
  private underWay = new Map<string, Telling>()

  constructor(
    private db: Database,
    private newest: () => number,
    private told: (window: Window) => void,
  ) {}

  begin(window: Window, seen: number | undefined, begun?: Hello['begun'], others: Iterable<Window> = []) {
    const known = this.underWay.get(String(begun?.id))
    if (known?.userId === window.userId && known.comeBack(Number(begun!.parts))) {
      // The server may not have noticed yet that the line was cut.
      for (const other of others) if (other.state === known) other.socket.terminate()
      window.state = known
    } else {
      window.state = new Telling(this.db, window.userId, seen, this.newest())
      this.underWay.set(window.state.id, window.state)
      if (this.underWay.size > MOST) this.underWay.delete(this.underWay.keys().next().value!)
    }
    this.goOn(window)
  }

  /** A phone has a part of its state, or the end, which windows of earlier builds don't confirm. */
  taken(window: Window) {
    const { state } = window
    if (!state) return
    if (!state.confirm()) return this.goOn(window)
    this.underWay.delete(state.id)
    window.state = undefined
    if (state.wasCut) this.begin(window, state.newest)
  }

  /** News may follow the end at once, without waiting for the phone. */
  private goOn(window: Window) {
    if (!window.state!.goOn(window) || window.hearsNews) return
    window.hearsNews = true
    this.told(window)
  }
}
