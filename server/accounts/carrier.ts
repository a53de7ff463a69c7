import { randomBytes } from 'node:crypto'
import { Refusal } from '../base/answers'

const LIFE = 60_000

/** The carrier's word for whose number a phone has. Each is good once, for a minute, and never written anywhere. */
export class CarrierTokens {
  private given = new Map<string, { phone: string; time: number }>()

  create(phone: string): string {
    for (const [token, { time }] of this.given) if (isOver(time)) this.given.delete(token)
    const token = randomBytes(24).toString('base64url')
    this.given.set(token, { phone, time: Date.now() })
    return token
  }

  /** The number that a token stands for, which uses it up. */
  use(token: string): string {
    const found = this.given.get(token)
    this.given.delete(token)
    if (!found || isOver(found.time)) throw new Refusal(400, '一键登录已失效，请重试')
    return found.phone
  }
}

const isOver = (time: number) => Date.now() - time >= LIFE
