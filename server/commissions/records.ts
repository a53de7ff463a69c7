/*
 * Fits the shared paging to the field names the commission lists use.
 */
import type { Database } from 'libsql'
import type { RecordPage } from '../../src/api/commission'
import { paging, page } from '../base/paging'

/** These lists name their paging differently. */
export const pagingOf = { pageNum: paging.pageNo, pageSize: paging.pageSize }

/**
 * A last page that isn't full counts: 21 records by 10 make 3 pages, no records make 0.
 */
export function pageOf<T>(
  db: Database,
  { pageNum, pageSize }: { pageNum: number; pageSize: number },
  sql: string,
  ...values: (string | number)[]
): RecordPage<T> {
  const { result, total } = page<T>(db, { pageNo: pageNum, pageSize }, sql, ...values)
  return { records: result, total, current: pageNum, pages: Math.ceil(total / pageSize) }
}
