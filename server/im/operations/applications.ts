import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import type { Database } from 'libsql'
import { text, whole } from '../../base/checks'
import { first, run } from '../../base/sql'
import { operation } from '../arguments'
import { Refused, type Act } from '../act'
import { codes } from '../codes'

const CODE_LIFE = 5 * 60_000

/** Web apps that users open inside the app and that may ask who the user is. */
export const applications = {
  getAuthCode: operation([text, whole, text], (act, appId, appType, host) => {
    const application = requireApplication(act, appId, appType)
    if (application.host !== host) throw new Refused(codes.notAllowed)
    const code = randomBytes(16).toString('hex')
    run(act.db, 'DELETE FROM authCode WHERE expires < ?', act.now)
    const sql = 'INSERT INTO authCode (code, appId, userId, expires) VALUES (?, ?, ?, ?)'
    run(act.db, sql, code, appId, act.me, act.now + CODE_LIFE)
    return code
  }),

  /** Checks that a page was signed by the application that it claims to be. */
  configApplication: operation(
    [text, whole, text, text, text],
    (act, appId, appType, timestamp, nonce, signature) => {
      const { secret } = requireApplication(act, appId, appType)
      const expected = createHmac('sha256', secret).update(`${appId}|${timestamp}|${nonce}`).digest()
      const given = Buffer.from(signature, 'hex')
      const valid = secret && given.length === expected.length && timingSafeEqual(given, expected)
      if (!valid || Math.abs(act.now - Number(timestamp)) > CODE_LIFE) throw new Refused(codes.notAllowed)
    },
  ),
}

/** Tells an application once who its code stands for. */
export function redeemAuthCode(db: Database, appId: string, code: string): string | undefined {
  const sql = 'DELETE FROM authCode WHERE code = ? AND appId = ? AND expires >= ? RETURNING userId'
  return first<{ userId: string }>(db, sql, code, appId, Date.now())?.userId
}

export const forgetAuthCodes = (db: Database, userId: string) =>
  run(db, 'DELETE FROM authCode WHERE userId = ?', userId)

function requireApplication(act: Act, appId: string, appType: number) {
  const sql = 'SELECT host, secret FROM application WHERE appId = ? AND appType = ?'
  const application = first<{ host: string; secret: string }>(act.db, sql, appId, appType)
  if (!application) throw new Refused(codes.unknown)
  return application
}
