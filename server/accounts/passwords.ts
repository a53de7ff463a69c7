import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'

const derive = promisify<string, Buffer, number, Buffer>(scrypt)

/** Salt and hash, as stored. */
export async function hashPassword(password: string) {
  const salt = randomBytes(16)
  const hash = await derive(password, salt, 32)
  return `${salt.toString('base64url')}.${hash.toString('base64url')}`
}

/** False also for an account without a password, after the same time. */
export async function isPassword(password: string, stored: string | undefined) {
  const [salt = '', hash = ''] = (stored ?? '').split('.')
  const actual = await derive(password, Buffer.from(salt, 'base64url'), 32)
  const expected = Buffer.from(hash, 'base64url')
  return expected.length === actual.length && timingSafeEqual(actual, expected)
}
