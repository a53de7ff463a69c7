import { computed, reactive, type Ref, shallowRef, toRefs, watch } from 'vue'
import type { Moment, Page } from '@/api'
import { MOST_ROWS } from '@/api/core'
import { upToDate } from '@/api/upToDate'
import { errorText } from '@/base/errors'
import { logAt } from '@/base/log'
import { appEvents } from '@/host'
import { moments } from '@/store/moments'
import { keepFresh } from '../keepFresh'
import { useEvent } from '../useEvent'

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

  /** Reads what follows these posts, or all of them anew, as far down as somebody reads. */
  async function load(above: number[] = []) {
    const isAwaited = !!above.length || !rows.value.length
    if (isAwaited) status.state = 'loading'
    const shown = above.length || isAtTop.value ? 0 : ids.value.length
    const pageSize = Math.min(Math.ceil(shown / PAGE) * PAGE || PAGE, MOST_ROWS)
    let hasMore = true
    try {
      const posts = await upToDate(async () => {
        const posts: Moment[] = []
        do {
          const pageNo = Math.floor((above.length + posts.length) / pageSize) + 1
          const before = posts.at(-1)?.id ?? above.at(-1)
          const { data } = await ask({ pageNo, pageSize, before })
          posts.push(...data.result)
          hasMore = data.result.length === pageSize
        } while (hasMore && !isAtTop.value && posts.at(-1)!.id > ids.value.at(-1)!)
        return posts
      })
      if (!above.length) cache.write(posts.slice(0, PAGE))
      const come = moments.take(posts)
      // What they follow may have been read anew meanwhile.
      if (!above.length || above === ids.value) {
        ids.value = [...new Set([...above, ...come])]
        status.hasMore = hasMore
      }
      status.state = 'ready'
    } catch (error) {
      logAt('warn', __AT__, '动态没有更新:', error)
      if (isAwaited) Object.assign(status, { state: 'failed', problem: errorText(error, '加载失败') })
    }
  }
  const refresh = () => load()
  const more = () => load(ids.value)

  keepFresh(refresh)
  watch(
    () => moments.newest,
    (post) => {
      if (!post || !has(post)) return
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
    more: () => (status.state === 'ready' && status.hasMore ? more() : undefined),
    retry: more,
  })
}
