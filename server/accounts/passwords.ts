import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import { Refusal } from '../base/answers'

const derive = promisify<string, Buffer, number, Buffer>(scrypt)

/** Salt and hash, as stored. */
export async function hashPassword(password: string) {
  const salt = randomBytes(16)
  const hash = await derive(password, salt, 32)
  return `${salt.toString('base64url')}.${hash.toString('base64url')}`
}

/** False also for an account without a password, after the same time. */
async function isPassword(password: string, stored: string | undefined) {
  const [salt = '', hash = ''] = (stored ?? '').split('.')
  const actual = await derive(password, Buffer.from(salt, 'base64url'), 32)
  const expected = Buffer.from(hash, 'base64url')
  return expected.length === actual.length && timingSafeEqual(actual, expected)
}

const MINUTE = 60_000
const WINDOW = 10 * MINUTE

/** Keeps anybody from trying out one password after the other: a number has so many wrong ones in a while. */
export class PasswordTries {
  private tries = new Map<string, number[]>()

  constructor(
    private most = 10,
    private refusal = (minutes: number) => `密码错误次数过多，请 ${minutes} 分钟后再试，或用验证码登录`,
  ) {}

  check(phone: string, password: string, stored: string | undefined) {
    return this.try(phone, () => isPassword(password, stored))
  }

  /** Counts as wrong until it proves right: several may be tried at the same time. */
  async try(phone: string, isRight: () => boolean | Promise<boolean>) {
    this.require(phone)
    this.count(phone)
    const right = await isRight()
    if (right) this.forget(phone)
    return right
  }

  /** Refuses whoever has been wrong too often. */
  require(phone: string) {
    const recent = this.recent(phone)
    if (recent.length < this.most) return
    const minutes = Math.ceil((recent[0]! + WINDOW - Date.now()) / MINUTE)
    throw new Refusal(429, this.refusal(minutes))
  }

  /** Notes a wrong one. */
  count(phone: string) {
    const start = Date.now() - WINDOW
    for (const [other, times] of this.tries) if (times.at(-1)! <= start) this.tries.delete(other)
    this.tries.set(phone, [...this.recent(phone), Date.now()])
  }

  private recent(phone: string) {
    return (this.tries.get(phone) ?? []).filter((time) => time > Date.now() - WINDOW)
  }

  forget(phone: string) {
    this.tries.delete(phone)
  }
}
