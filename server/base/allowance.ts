import { hash, randomBytes } from 'node:crypto'

const DAY = 24 * 3600_000
/** So many things are remembered for all accounts together. */
const MOST_KNOWN = 300_000

/** So much of something is there for each account, or for whoever is named, until the time is over. It lives in memory. */
export class Allowance {
  private taken = new Map<string, number>()
  private until = 0
  /** what has been taken by name, so that nobody could read it there */
  private known = new Set<string>()
  private secret = randomBytes(16).toString('hex')

  constructor(
    private most: number,
    private time = DAY,
  ) {}

  /** Whether there was as much left. */
  take(who: string, amount = 1) {
    this.renew()
    const taken = (this.taken.get(who) ?? 0) + amount
    if (taken > this.most) return false
    this.taken.set(who, taken)
    return true
  }

  /** `take` for each of these things that somebody hasn't taken already. */
  takeEach(who: string, things: string[]) {
    this.renew()
    const marks = things.map((thing) => hash('sha1', `${this.secret} ${who} ${thing}`, 'base64').slice(0, 12))
    const further = new Set(marks.filter((mark) => !this.known.has(mark)))
    if (!this.take(who, further.size)) return false
    if (this.known.size < MOST_KNOWN) for (const mark of further) this.known.add(mark)
    return true
  }

  private renew() {
    if (Date.now() < this.until) return
    this.taken.clear()
    this.known.clear()
    this.until = Date.now() + this.time
  }
}
