const DAY = 24 * 3600_000

/** So much of something is there for each account, or for whoever is named, until the time is over. It lives in memory. */
export class Allowance {
  private taken = new Map<string, number>()
  private until = 0

  constructor(
    private most: number,
    private time = DAY,
  ) {}

  /** Whether there was as much left. */
  take(who: string, amount = 1) {
    if (Date.now() >= this.until) {
      this.taken.clear()
      this.until = Date.now() + this.time
    }
    const taken = (this.taken.get(who) ?? 0) + amount
    if (taken > this.most) return false
    this.taken.set(who, taken)
    return true
  }
}
