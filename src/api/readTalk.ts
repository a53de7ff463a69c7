import type { Page } from './core'
import { upToDate } from './upToDate'

/** So much of what people say below something, from the first on: others may have come or gone since it was read. */
export const readTalk = <Said, Asked>(
  ask: (query: Asked & { pageNo: number; pageSize: number }) => Promise<{ data: Page<Said> }>,
  asked: Asked,
  wanted: number,
) =>
  upToDate(async () => {
    // Servers answer with no more at once.
    const pageSize = Math.min(wanted, 100)
    const result: Said[] = []
    for (let pageNo = 1; ; pageNo++) {
      const { data } = await ask({ ...asked, pageNo, pageSize })
      result.push(...data.result)
      if (data.result.length < pageSize || result.length >= wanted) return { result, total: data.total }
    }
  })
