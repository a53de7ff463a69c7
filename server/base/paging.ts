import type { Database } from 'libsql'
import type { Page } from '../../src/api/core'
import { whole } from './checks'
import { all, first } from './sql'

/** Which page of a list is asked for; to be read with the other fields of a request. */
export const paging = {
  pageNo: (value: unknown) => Math.max(whole(value), 1),
  pageSize: (value: unknown) => Math.min(Math.max(whole(value || 20), 1), 100),
}

/** One page of what a query gives, and how much it gives in all. The query says the order, to the last row. */
export function page<T>(
  db: Database,
  { pageNo, pageSize }: { pageNo: number; pageSize: number },
  sql: string,
  ...values: (string | number | null)[]
): Page<T> {
  return {
    result: all<T>(db, `${sql} LIMIT ? OFFSET ?`, ...values, pageSize, (pageNo - 1) * pageSize),
    total: first<{ total: number }>(db, `SELECT count(*) AS total FROM (${sql})`, ...values)!.total,
  }
}
