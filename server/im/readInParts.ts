import type { Database } from 'libsql'
import { all } from '../base/sql'

/** So many rows are in memory at a time; also when each is as long as it may be, that is little. */
const AT_ONCE = 50

/**
 * Reads rows when they are wanted, some at a time: nobody knows how long all are together. `sql` is to give, to the
 * user `?1`, those whose keys are in the JSON list `?2`.
 */
export function* readInParts<Row>(
  db: Database,
  sql: string,
  me: string,
  keys: (string | number)[],
  ...values: number[]
): Generator<Row[]> {
  for (let from = 0; from < keys.length; from += AT_ONCE) {
    yield all<Row>(db, sql, me, JSON.stringify(keys.slice(from, from + AT_ONCE)), ...values)
  }
}
