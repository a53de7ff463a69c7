import { randomInt } from 'node:crypto'
import { Allowance } from '../base/allowance'
import { Refusal } from '../base/answers'

const MINUTE = 60_000
const LIFE = 5 * MINUTE
const TRIES = 5
const WINDOW = 10 * MINUTE
const PER_WINDOW = 5
/** For all numbers together: an SMS costs money, and each is kept for a while. */
const PER_MINUTE = 300

/** So long does a code count again for whom it has served: the answer may not have come. */
const AGAIN = 2 * MINUTE

interface Sent {
  /** empty once it was used */
  code: string
  used?: { code: string; by: string; time: number }
  time: number
  triesLeft: number
}

/** The SMS codes under way. They live for minutes and are never written anywhere. */
export class Codes {
  private sent = new Map<string, Sent[]>()
  private left = new Allowance(PER_MINUTE, MINUTE)

  /** A new code for a number; it takes the place of an older one. */
  create(phone: string): string {
    this.forgetOld()
    const sent = this.sent.get(phone) ?? []
    if (sent.length >= PER_WINDOW) {
      const minutes = Math.ceil((sent[0]!.time + WINDOW - Date.now()) / MINUTE)
      throw new Refusal(429, `获取验证码太频繁，请 ${minutes} 分钟后再试`)
    }
    if (!this.left.take('')) throw new Refusal(429, '现在获取验证码的人太多，请 1 分钟后再试')
    const code = String(randomInt(10_000)).padStart(4, '0')
    this.sent.set(phone, [...sent, { code, time: Date.now(), triesLeft: TRIES }])
    return code
  }

  /**
   * Returns when the code is right, which uses it up; otherwise says what to do. `by` names who uses it for what, and
   * may do so again.
   */
  use(phone: string, code: string, by = '') {
    const last = this.sent.get(phone)?.at(-1)
    if (last?.used) {
      const { used } = last
      if (by && used.by === by && used.code === code && Date.now() < used.time + AGAIN) return
      // Nobody may go on guessing what it was.
      last.used = undefined
    }
    if (!last || !last.code) throw new Refusal(400, '请先获取验证码')
    if (Date.now() - last.time >= LIFE) throw new Refusal(400, '验证码已过期，请重新获取')
    if (last.triesLeft === 0) throw new Refusal(400, '验证码错误次数过多，请重新获取')
    if (last.code !== code) {
      last.triesLeft--
      throw new Refusal(400, last.triesLeft ? '验证码错误，请重新输入' : '验证码错误次数过多，请重新获取')
    }
    last.code = ''
    last.used = { code, by, time: Date.now() }
  }

  private forgetOld() {
    for (const [phone, sent] of this.sent) {
      const recent = sent.filter((one) => one.time > Date.now() - WINDOW)
      if (recent.length) this.sent.set(phone, recent)
      else this.sent.delete(phone)
    }
  }
}
