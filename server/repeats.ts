import type { FastifyRequest } from 'fastify'
import type { Database } from 'libsql'
import type { PaymentOrder } from '../src/api/wallet'
import { ok } from './base/answers'
import { flag, text } from './base/checks'
import { transaction } from './base/database'
import { input } from './base/input'
import { first, run } from './base/sql'
import type { Tables } from './base/tables'

const MONTH = 30 * 24 * 3600_000

/** Writes that carried a `requestId`, with the answers they got. */
export const repeats: Tables = {
  name: 'repeats',
  tables: [
    `CREATE TABLE repeat (
      userId TEXT NOT NULL, requestId TEXT NOT NULL, answer TEXT NOT NULL, time INTEGER NOT NULL,
      PRIMARY KEY (userId, requestId)
    ) WITHOUT ROWID;
    CREATE INDEX repeatByTime ON repeat(time)`,
  ],
}

/**
 * Does `work` once for each `requestId` of a user: whoever sends the request again, since the answer was lost, gets the
 * first answer. What is refused leaves nothing and can be tried again. Without an id the work is always done.
 */
export function once<T>(db: Database, request: FastifyRequest, work: () => T): T {
  const { requestId } = input(request, { requestId: text })
  if (!requestId) return work()
  return transaction(db, () => {
    const key = [request.me, requestId.slice(0, 100)] as const
    const sql = 'SELECT answer FROM repeat WHERE userId = ? AND requestId = ?'
    const known = first<{ answer: string }>(db, sql, ...key)
    if (known) return (JSON.parse(known.answer) ?? undefined) as T
    const answer = work()
    run(db, 'DELETE FROM repeat WHERE time < ?', Date.now() - MONTH)
    run(db, 'INSERT INTO repeat VALUES (?, ?, ?, ?)', ...key, JSON.stringify(answer ?? null), Date.now())
    return answer
  })
}

/**
 * `once` for what costs money or gold; `pay` answers an order where a payment app has yet to take it. Whoever tries
 * again is told when it had worked already. A browser may send a request twice by itself: that is no other try.
 */
export function payOnce(db: Database, request: FastifyRequest, pay: () => PaymentOrder | void) {
  let isNew = false
  const order = once(db, request, () => {
    isNew = true
    return pay()
  })
  const { again } = input(request, { again: flag })
  return again && !isNew && !order ? { ...ok(), wasPaid: true } : ok(order)
}
