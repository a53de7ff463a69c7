import { createHash, randomBytes } from 'node:crypto'
import type { FastifyRequest } from 'fastify'
import type Database from 'libsql'
import { EndCode } from '../../src/native/im/protocol'
import { Refusal } from '../base/answers'
import { all, first, run } from '../base/sql'
import type { Tables } from '../base/tables'
import { userTables } from './users'

/** Why a sign-in is over: another phone took its place, the password is a new one, or the account was closed. */
type SignInEnd = EndCode.KickedOff | EndCode.NewPassword | EndCode.Closed

const endTexts: Record<SignInEnd, string> = {
  [EndCode.KickedOff]: '你的账号已在另一部手机上登录，请重新登录',
  [EndCode.NewPassword]: '密码已修改，请重新登录',
  [EndCode.Closed]: '这个账号已注销',
}

export interface Accounts {
  /** The user whose access token a request carries; without a valid one the request ends with code 401. */
  me(request: FastifyRequest): string
  byAccessToken(token: string): string | undefined
  byImToken(token: string): { userId: string; platform: number } | undefined
  /** Why an IM token that no longer signs anybody in doesn't. */
  imTokenEnd(token: string): EndCode
  /** A new sign-in. It ends the older ones of the same platform, whose IM tokens it names. */
  signIn(userId: string, platform: number): { accessToken: string; imToken: string; replaced: string[] }
  /** Ends the sign-in that an IM token belongs to: its user has left. */
  signOut(imToken: string): void
  /** Ends all sign-ins of whoever has a new password, but the one on which it was set, and names their IM tokens. */
  signOffOthers(userId: string, accessToken: string): string[]
  /** Ends all sign-ins of a closed account and names their IM tokens: that of the phone which closes it, and others. */
  signOff(userId: string, accessToken: string): { own?: string; others: string[] }
  /** Hears of everybody of whose sign-ins one has ended: what it opened ends with it. */
  onEnded(listener: (userId: string) => void): void
}

interface SessionRow {
  userId: string
  imHash: string
  platform: number
  ended: SignInEnd | 0
}

export const bearer = (request: FastifyRequest) =>
  request.headers.authorization?.replace(/^Bearer /, '') ?? ''

const hash = (token: string) => createHash('sha256').update(token).digest('base64url')
const newToken = () => randomBytes(32).toString('base64url')

const MONTH = 30 * 24 * 3600_000

export const accountTables: Tables[] = [
  { name: 'users', tables: userTables },
  {
    name: 'sessions',
    tables: [
      `
    CREATE TABLE IF NOT EXISTS session (
      accessHash TEXT PRIMARY KEY,
      imHash TEXT NOT NULL UNIQUE,
      userId TEXT NOT NULL REFERENCES user(id),
      platform INTEGER NOT NULL,
      ended INTEGER NOT NULL DEFAULT 0,
      changedAt INTEGER NOT NULL
    );
    CREATE INDEX IF NOT EXISTS sessionOfUser ON session(userId, ended)`,
    ],
  },
]

export function createAccounts(db: Database.Database): Accounts {
  run(db, 'DELETE FROM session WHERE ended != 0 AND changedAt < ?', Date.now() - MONTH)

  const find = (column: 'accessHash' | 'imHash', token: string) =>
    first<SessionRow>(
      db,
      `SELECT userId, imHash, platform, ended FROM session WHERE ${column} = ?`,
      hash(token),
    )

  // Tables hold hashes alone. The IM server knows a connection by its token, which it showed when connecting.
  const connected = new Map<string, string>()

  const listeners: ((userId: string) => void)[] = []
  const tell = (userId: string) => listeners.forEach((hear) => hear(userId))

  function endThose(
    userId: string,
    why: SignInEnd,
    { platform, but = '' }: { platform?: number; but?: string } = {},
  ) {
    const ended = all<{ imHash: string }>(
      db,
      `UPDATE session SET ended = ?, changedAt = ?
       WHERE userId = ? AND ended = 0 AND platform = ifnull(?, platform) AND accessHash != ? RETURNING imHash`,
      why,
      Date.now(),
      userId,
      platform ?? null,
      hash(but),
    )
    const tokens = ended.map(({ imHash }) => connected.get(imHash))
    for (const { imHash } of ended) connected.delete(imHash)
    if (ended.length) tell(userId)
    return tokens.filter((token) => token !== undefined)
  }

  return {
    me(request) {
      const token = bearer(request)
      const row = find('accessHash', token)
      if (!row) throw new Refusal(401, token ? '登录已失效，请重新登录' : '请先登录')
      if (row.ended) throw new Refusal(401, endTexts[row.ended], row.ended)
      return row.userId
    },

    byAccessToken(token) {
      const row = find('accessHash', token)
      return row && !row.ended ? row.userId : undefined
    },

    byImToken(token) {
      const row = find('imHash', token)
      if (!row || row.ended) return undefined
      connected.set(hash(token), token)
      return { userId: row.userId, platform: row.platform }
    },

    imTokenEnd(token) {
      return find('imHash', token)?.ended || EndCode.UnknownToken
    },

    signIn(userId, platform) {
      const replaced = endThose(userId, EndCode.KickedOff, { platform })
      const accessToken = newToken()
      const imToken = newToken()
      run(
        db,
        'INSERT INTO session (accessHash, imHash, userId, platform, changedAt) VALUES (?, ?, ?, ?, ?)',
        hash(accessToken),
        hash(imToken),
        userId,
        platform,
        Date.now(),
      )
      return { accessToken, imToken, replaced }
    },

    signOut(imToken) {
      const sql = 'DELETE FROM session WHERE imHash = ? AND ended = 0 RETURNING userId'
      const gone = first<{ userId: string }>(db, sql, hash(imToken))
      connected.delete(hash(imToken))
      if (gone) tell(gone.userId)
    },

    signOffOthers: (userId, accessToken) => endThose(userId, EndCode.NewPassword, { but: accessToken }),

    signOff(userId, accessToken) {
      const own = connected.get(find('accessHash', accessToken)!.imHash)
      return { own, others: endThose(userId, EndCode.Closed).filter((token) => token !== own) }
    },

    onEnded: (listener) => void listeners.push(listener),
  }
}
