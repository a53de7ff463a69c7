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

/** By this phones know the data when they come back. */
export const nameOf = (db: Database) => first<{ name: string }>(db, 'SELECT name FROM data')!.name

/**
 * Whether the data holds all that a phone has seen up to a number: it does unless that was of other data, or this was set
 * back since. Windows of earlier builds only know the data to which they were connected.
 */
export function holds({ db, first: start, last }: Shared, seen: number, data?: unknown) {
  if (!(seen > 0 && seen <= last) || (data ?? nameOf(db)) !== nameOf(db)) return false
  return seen >= start || !!first(db, 'SELECT 1 FROM run WHERE first <= ? AND last >= ?', seen, seen)
}
