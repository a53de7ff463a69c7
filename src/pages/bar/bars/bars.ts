import type { BarInShort } from '@/api'
import { barsApi } from '@/api/bars'
import { useSubmit } from '@/components/forms/useSubmit'
import type { PagedList } from '@/components/lists/usePagedList'
import { useEvent } from '@/components/useEvent'
import { appEvents, openPage, pageUrl, toast } from '@/host'

declare global {
  interface AppEvents {
    /** the user has joined a bar, or left it */
    barFollowStatusChanged: [{ bbsId: string; isFollowing: boolean; fansNum: number }]
    /** chosen on a page of its own */
    bardata: [bar: BarInShort]
  }
}

export const openBar = ({ id }: { id: string }) => openPage(pageUrl('/pages/bar/BarHome', { id }))

/** Joins a bar, or leaves it. */
export async function followBar(bar: BarInShort, follow: 0 | 1) {
  const { on, count } = await barsApi.toggleBbsFollow({ id: bar.id, follow })
  Object.assign(bar, { follow: Number(on), fansNum: count })
  appEvents.emit('barFollowStatusChanged', { bbsId: bar.id, isFollowing: on, fansNum: count })
}

/** The button of a bar's row. */
export function useBarFollow() {
  const { submit } = useSubmit(
    async (bar: BarInShort) => {
      await followBar(bar, bar.follow ? 0 : 1)
      toast(bar.follow ? '关注成功' : '取消关注成功', { icon: 'success' })
    },
    { failed: '操作失败' },
  )
  return submit
}

/** Shows in a list of bars what the user does on the pages above it. */
export function keepBars(list: PagedList<BarInShort>) {
  const rowOf = (barId?: string) => list.rows.find(({ id }) => id === barId)
  useEvent(appEvents, 'barFollowStatusChanged', ({ bbsId, isFollowing, fansNum }) => {
    const bar = rowOf(bbsId)
    if (bar) Object.assign(bar, { follow: Number(isFollowing), fansNum })
  })
  useEvent(appEvents, 'barPostPublished', (barId) => {
    const bar = rowOf(barId)
    if (bar) bar.topicNum++
  })
  useEvent(appEvents, 'postDeleted', (_, barId) => {
    const bar = rowOf(barId)
    if (bar) bar.topicNum--
  })
}
