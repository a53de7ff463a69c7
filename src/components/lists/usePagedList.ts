import { onScopeDispose, reactive, shallowReactive, watch } from 'vue'
import type { Page } from '@/api'
import { MOST_ROWS } from '@/api/core'
import { upToDate } from '@/api/upToDate'
import { errorText } from '@/base/errors'
import { onReturn } from '@/host'
import { onConnected, untilReturn } from '../onConnected'

interface Options<Row> {
  pageSize?: number
  /** tells rows apart; without it their `id` does */
  key?: (row: Row) => string | number
  /** said when it doesn't come */
  failed?: string
  /** what a row that is read anew keeps, since the user has fetched more of it */
  keeps?: (shown: Row, row: Row) => Partial<Row>
  /** whether it is read anew when one comes back to it; rows from which one picks stay as they are */
  renews?: () => boolean
}

/**
 * What the server has to show, page by page; `PagedList` draws it. When the conditions change the list begins anew,
 * and an answer to the old ones is dropped. When one comes back to it, it is read anew, and what is known stays
 * meanwhile. Rows are reactive: a like or a reply changes them in place.
 */
export function usePagedList<Row extends object, Conditions extends object = object>(
  /** an answer without pages is the whole list */
  ask: (query: Conditions & { pageNo: number; pageSize: number }) => Promise<{ data?: Page<Row> | Row[] }>,
  conditions: () => Conditions = () => ({}) as Conditions,
  {
    pageSize = 10,
    key = (row) => (row as { id: string | number }).id,
    failed = '加载失败',
    keeps,
    renews = () => true,
  }: Options<Row> = {},
) {
  const list = shallowReactive({
    rows: [] as Row[],
    /** how many the server has, once it has said so */
    total: undefined as number | undefined,
    state: 'loading' as 'loading' | 'ready' | 'failed',
    /** what went wrong, for the user */
    problem: '',
    hasMore: true,
    /** how often the user has been led back to the first row */
    turns: 0,
    key,

    /** Something else is looked for, or the user has added a row: it shows from the first one on. */
    begin() {
      list.turns++
      return list.reload()
    },
    /** Asks again for as much as has been read, so that the user's place stays. */
    reload: () => readAnew(false),
    more() {
      if (list.state !== 'ready' || !list.hasMore) return
      list.state = 'loading'
      // What is being read anew may end elsewhere: whoever draws it asks again then.
      if (!isAnew) return load()
    },
    /** Asks for the page that failed. */
    retry: () => load(),

    /**
     * Shows a row that the user has just made, and answers it as it stands there: sent again after its answer was lost,
     * it may have come before. `comesLater`: the server has it further down, maybe on a page that is still to come.
     */
    add(row: Row, comesLater = false) {
      const there = list.rows.find((other) => key(other) === key(row))
      if (there) return there
      const added = reactive(row) as Row
      if (comesLater) own = [added, ...own]
      list.rows = [added, ...list.rows]
      if (list.total !== undefined) list.total++
      return row
    },

    /** Takes away what is gone. What follows has moved up, into pages that were there already. */
    remove(isGone: (row: Row) => boolean) {
      const left = list.rows.filter((row) => !isGone(row))
      const gone = list.rows.length - left.length
      if (list.total !== undefined) list.total -= gone
      answered = Math.max(answered - gone, 0)
      list.rows = left
    },
  })

  /** what the user has added and the server has further down, the newest first */
  let own: Row[] = []
  /** Later pages ask as the first one did. */
  let asked: Conditions
  /** so many rows of the server's have been read */
  let answered = 0
  /** The next answer takes the place of what is shown. */
  let isAnew: boolean
  /** Nobody has asked for that answer: no row moves away from who looks at it. */
  let isQuiet: boolean
  let newest = 0

  function readAnew(quietly: boolean) {
    asked = conditions()
    isAnew = true
    isQuiet = quietly
    return load()
  }

  /** The next page; or as much as has been read, and has come above it since, which may take several answers. */
  async function read() {
    const shown = isAnew ? Math.max(answered, list.rows.length) : 0
    const size = Math.min(Math.ceil(shown / pageSize) * pageSize || pageSize, MOST_ROWS)
    const result: Row[] = []
    for (let pageNo = isAnew ? 1 : Math.floor(answered / size) + 1; ; pageNo++) {
      const { data = [] } = await ask({ ...asked, pageNo, pageSize: size })
      if (Array.isArray(data)) return { result: data, total: data.length, end: data.length }
      result.push(...data.result)
      const come = data.total - (list.total ?? data.total)
      // Above so many more, nobody's place is worth the wait.
      const wanted = shown + (come > 0 && come <= MOST_ROWS ? come : 0)
      const end = shown ? Math.max(wanted, pageSize) : pageNo * size
      if (pageNo * size >= end) return { result: result.slice(0, end), total: data.total, end }
    }
  }

  async function load() {
    const mine = ++newest
    const isLost = untilReturn()
    if (list.state === 'failed') list.state = 'loading'
    try {
      const data = await upToDate(read)
      if (mine === newest) take(data)
    } catch (error) {
      if (mine !== newest) return
      if (isLost()) return load()
      list.problem = errorText(error, failed)
      list.state = 'failed'
    }
  }

  function take({ result, total, end }: Awaited<ReturnType<typeof read>>) {
    // Somebody has deleted a row since: others have moved up, into pages that were there already.
    if (!isAnew && total < list.total!) return void readAnew(true)
    const known = new Map(list.rows.map((row) => [key(row), row]))
    const rows = new Map(isAnew ? [] : known)
    for (const row of result) {
      const shown = known.get(key(row))
      rows.set(key(row), shown ? Object.assign(shown, row, keeps?.(shown, row)) : (reactive(row) as Row))
    }
    list.total = total
    list.hasMore = !!result.length && end < total
    const now = [...rows.values()]
    list.rows = withOwn(isAnew && isQuiet ? inPlace(list.rows, now) : now)
    list.state = 'ready'
    answered = end
    // Rows may have changed places between two pages: what was read in parts is read once as a whole.
    const isInParts = !isAnew
    isAnew = false
    if (isInParts && !list.hasMore) void readAnew(true)
  }

  /** What the user has added stays first, where they have seen it, also when its page is still to come. */
  function withOwn(rows: Row[]) {
    own = own.filter((row) => list.rows.includes(row) && (list.hasMore || rows.includes(row)))
    return [...new Set([...own, ...rows])]
  }

  watch(
    () => JSON.stringify(conditions()),
    () => {
      list.rows = []
      list.total = undefined
      list.state = 'loading'
      answered = 0
      void list.begin()
    },
  )
  void list.reload()
  onReturn(() => renews() && list.reload())
  onConnected(() => list.state === 'failed' && list.retry(), 'post')
  onScopeDispose(() => newest++)
  return list
}

/** What was shown and is still there keeps its order; what is new follows the row that the server has before it. */
function inPlace<Row>(shown: Row[], now: Row[]) {
  const rows = shown.filter((row) => now.includes(row))
  now.forEach((row, i) => rows.includes(row) || rows.splice(rows.indexOf(now[i - 1]!) + 1, 0, row))
  return rows
}

export type PagedList<Row extends object> = ReturnType<typeof usePagedList<Row, object>>
