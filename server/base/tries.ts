import { Refusal } from './answers'

const MINUTE = 60_000
const WINDOW = 10 * MINUTE

/** Keeps anybody from trying out one password or number after the other: so many may be wrong in a while. */
export class Tries {
  private wrong = new Map<string, number[]>()

  /** `refusal`: what those are told who have to wait */
  constructor(
    private most: number,
    private refusal: (minutes: number) => string,
  ) {}

  /** Counts as wrong until it proves right: several may be tried at the same time. */
  async try(who: string, isRight: () => boolean | Promise<boolean>) {
    this.require(who)
    this.count(who)
    const right = await isRight()
    if (right) this.forget(who)
    return right
  }

  /** Refuses whoever has been wrong too often. */
  require(who: string) {
    const recent = this.recent(who)
    if (recent.length < this.most) return
    const minutes = Math.ceil((recent[0]! + WINDOW - Date.now()) / MINUTE)
    throw new Refusal(429, this.refusal(minutes))
  }

  /** Notes a wrong one. */
  count(who: string) {
    const start = Date.now() - WINDOW
    for (const [other, times] of this.wrong) if (times.at(-1)! <= start) this.wrong.delete(other)
    this.wrong.set(who, [...this.recent(who), Date.now()])
  }

  forget(who: string) {
    this.wrong.delete(who)
  }

  private recent(who: string) {
    return (this.wrong.get(who) ?? []).filter((time) => time > Date.now() - WINDOW)
  }
}
