import { MOST_ROWS, type Page } from './core'
import { upToDate } from './upToDate'

/** So much of what people say below something, from the first on: others may have come or gone since it was read. */
export const readTalk = <Said, Asked>(
  ask: (query: Asked & { pageNo: number; pageSize: number }) => Promise<{ data: Page<Said> }>,
  asked: Asked,
  wanted: number,
) =>
  upToDate(async () => {
    const pageSize = Math.min(wanted, MOST_ROWS)
    const result: Said[] = []
    for (let pageNo = 1; ; pageNo++) {
      const { data } = await ask({ ...asked, pageNo, pageSize })
      result.push(...data.result)
      if (data.result.length < pageSize || result.length >= wanted) return { result, total: data.total }
    }
  })

/**
 * The beginning of a talk as it is now, followed by what has been read on from there, unless some of that is gone.
 * Where so many are new that the two don't meet, what somebody is reading stays, and the new ones are still to come.
 */
export function withRest<Said extends { id: unknown }>(first: Said[], total: number, read: Said[]): Said[] {
  const last = read.findLastIndex((said) => first.some(({ id }) => id === said.id))
  const apart = read.length > first.length ? read : first
  const all = last < 0 ? apart : [...first, ...read.slice(last + 1)]
  return all.length > total ? first : all
}
