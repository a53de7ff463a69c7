import type { Database } from 'libsql'
import { first, run } from '../base/sql'
import type { Shared } from './act'

/**
 * Begins a run of the server and answers the number after which it counts. One that goes on with an older copy of its
 * data must not give out numbers again that phones have seen: the time is always further on than the numbers are.
 */
export function beginRun(db: Database) {
  const last = first<{ value: number }>(db, 'SELECT value FROM counter')!.value
  const start = last ? Math.max(last, Date.now()) : 0
  run(db, 'UPDATE run SET last = ? WHERE first = (SELECT max(first) FROM run)', last)
  run(db, 'INSERT OR REPLACE INTO run VALUES (?, ?)', start, start)
  run(db, 'UPDATE counter SET value = ?', start)
  return start
}

/** Whether the data holds all that a phone has seen up to a number: it does unless it was set back since. */
export function holds({ db, first: start, last }: Shared, seen: number) {
  if (!(seen > 0 && seen <= last)) return false
  return seen >= start || !!first(db, 'SELECT 1 FROM run WHERE first <= ? AND last >= ?', seen, seen)
}
