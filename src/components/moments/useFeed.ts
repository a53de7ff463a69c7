import { computed, reactive, type Ref, shallowRef, toRefs, watch } from 'vue'
import type { Moment, Page } from '@/api'
import { upToDate } from '@/api/upToDate'
import { errorText } from '@/base/errors'
import { logAt } from '@/base/log'
import { appEvents } from '@/host'
import { moments } from '@/store/moments'
import { keepFresh } from '../keepFresh'
import { useEvent } from '../useEvent'
import { renewed } from './renewed'

const PAGE = 20
/** So many fill a screen. */
const AT_ONCE = 5

interface Options {
  ask: (query: { pageNo: number; pageSize: number; before?: number }) => Promise<{ data: Page<Moment> }>
  /** the first page, for the next time */
  cache: { read: () => Moment[] | null; write: (posts: Moment[]) => void }
  /** whether a post that the user has just published belongs there */
  has?: (post: Moment) => boolean
  /** Nothing is taken from under somebody who reads on. */
  isAtTop: Readonly<Ref<boolean>>
}

interface Stretch {
  ids: number[]
  isWhole: boolean
  /** so many follow */
  rest: number
}

/**
 * Posts, the newest first; `PagedList` draws them. What was there last time shows at once and is renewed quietly, now
 * and each time the page shows.
 */
export function useFeed({ ask, cache, has = () => true, isAtTop }: Options) {
  const stored = moments.takeOld(cache.read() ?? [])
  const beginning = stored.slice(0, AT_ONCE)
  const ids = shallowRef(beginning)
  // The first frame waits for nothing that can't be seen in it.
  requestAnimationFrame(() => setTimeout(() => ids.value === beginning && (ids.value = stored)))
  const rows = computed(() => ids.value.flatMap((id) => moments.get(id) ?? []))
  const status = reactive({
    state: (ids.value.length ? 'ready' : 'loading') as 'loading' | 'ready' | 'failed',
    problem: '',
    hasMore: true,
    turns: 0,
  })
  /** a first page for which what is shown gives way once nobody reads there */
  let later: Stretch | undefined
  /** so many follow what is shown */
  let rest = 0
  /** what the user has published since the last first page */
  let published: number[] = []

  async function load(before?: number) {
    const pageNo = before ? Math.floor(ids.value.length / PAGE) + 1 : 1
    const { data } = await upToDate(() => ask({ pageNo, pageSize: PAGE, before }))
    const posts = data.result ?? []
    if (!before) cache.write(posts)
    return { ids: moments.take(posts), isWhole: posts.length < PAGE, rest: data.total - posts.length }
  }

  function begin(first: Stretch) {
    later = undefined
    published = []
    ids.value = first.ids
    rest = first.rest
    status.hasMore = !first.isWhole
  }
  watch(isAtTop, (is) => is && later && begin(later))

  async function refresh() {
    if (!rows.value.length) status.state = 'loading'
    try {
      const first = await load()
      const next = renewed(ids.value, first.ids, first.isWhole, published)
      // Further down, too, posts go and come back, as with a friend: the server counts others then.
      const isTrue = next && next.length + rest === first.ids.length + first.rest
      if (first.isWhole || (!isTrue && isAtTop.value)) begin(first)
      else {
        if (next) begin({ ids: next, isWhole: !status.hasMore, rest })
        if (!isTrue) later = first
      }
      status.state = 'ready'
    } catch (error) {
      logAt('warn', __AT__, '动态没有更新:', error)
      if (rows.value.length) return
      Object.assign(status, { state: 'failed', problem: errorText(error, '加载失败') })
    }
  }

  async function loadMore() {
    status.state = 'loading'
    const last = ids.value.at(-1)
    try {
      const next = await load(last)
      // The list may have begun anew meanwhile.
      if (last === ids.value.at(-1)) {
        const fresh = next.ids.filter((id) => !ids.value.includes(id))
        ids.value = [...ids.value, ...fresh]
        rest = next.rest
        status.hasMore = !next.isWhole && !!fresh.length
      }
      status.state = 'ready'
    } catch (error) {
      Object.assign(status, { state: 'failed', problem: errorText(error, '加载失败') })
    }
  }

  keepFresh(refresh)
  watch(
    () => moments.newest,
    (post) => {
      if (!post || !has(post)) return
      published.push(post.id)
      later = undefined
      if (!ids.value.includes(post.id)) ids.value = [post.id, ...ids.value]
      status.turns++
    },
  )
  useEvent(appEvents, 'authorHidden', (userId) => {
    ids.value = ids.value.filter((id) => moments.get(id)?.userInfo.userId !== userId)
  })

  return reactive({
    ...toRefs(status),
    rows,
    key: ({ id }: Moment) => id,
    refresh,
    more: () => (status.state === 'ready' && status.hasMore ? loadMore() : undefined),
    retry: () => (rows.value.length ? loadMore() : refresh()),
  })
}
