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
    // Payments were once answered without a number.
    `UPDATE repeat SET answer = '0' WHERE answer = 'null'`,
  ],
}

/**
 * Does `work`, as one transaction, once for each `requestId` of a user: whoever sends the request again, since the
 * answer was lost, gets the first answer, as long as what was done then `stands`. What is refused leaves nothing and can
 * be tried again. Without an id the work is always done.
 */
export function once<T>(
  db: Database,
  request: FastifyRequest,
  work: () => T,
  stands: (answer: T) => boolean = () => true,
): T {
  const { requestId } = input(request, { requestId: text })
  if (!requestId) return transaction(db, work)
  return transaction(db, () => {
    const key = [request.me, requestId.slice(0, 100)] as const
    const sql = 'SELECT answer FROM repeat WHERE userId = ? AND requestId = ?'
    const known = first<{ answer: string }>(db, sql, ...key)
    if (known) {
      const given = (JSON.parse(known.answer) ?? undefined) as T
      if (stands(given)) return given
    }
    const answer = work()
    run(db, 'DELETE FROM repeat WHERE time < ?', Date.now() - MONTH)
    run(
      db,
      'INSERT OR REPLACE INTO repeat VALUES (?, ?, ?, ?)',
      ...key,
      JSON.stringify(answer ?? null),
      Date.now(),
    )
    return answer
  })
}

/** Whether what was made is still in its table: what was deleted can be made again. */
export const isIn =
  (db: Database, table: string) =>
  ({ id }: { id: string | number }) =>
    !!first(db, `SELECT 1 FROM ${table} WHERE id = ?`, id)

/** What is paid, by a number that the feature may know it by; or the order that a payment app has yet to take. */
type Paid = number | void | PaymentOrder

const isOrder = (paid: Paid): paid is PaymentOrder => !!paid && typeof paid !== 'number'

/**
 * `once` for what costs money or gold. Whoever tries again is told when it had worked already. A browser may send a
 * request twice by itself: that is no other try.
 */
export function payOnce<T extends Paid>(
  db: Database,
  request: FastifyRequest,
  pay: () => T,
  stands: (paid: T) => boolean = () => true,
) {
  let isNew = false
  const work = () => {
    isNew = true
    return pay()
  }
  const paid = once(db, request, work, stands)
  if (isOrder(paid)) return ok(paid)
  const { again } = input(request, { again: flag })
  return again && !isNew ? { ...ok(), wasPaid: true } : ok()
}
