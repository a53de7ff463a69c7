import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import type { Moment } from '@/api'
import { momentsApi } from '@/api/moments'
import { topPage } from '@/host/pages'
import { openInPhone } from '@/pages/openInPhone'
import { moments } from '@/store/moments'
import { useFeed } from './useFeed'

const post = (id: number) => ({ id, userInfo: {}, comments: { result: [], total: 0 } }) as unknown as Moment

/** A feed of posts with these ids, as far as the server shows them. */
async function openFeed(idsNow: () => number[]) {
  const isAtTop = ref(true)
  const ask = async ({ pageSize = 0, before = Infinity }) => {
    const rest = idsNow().filter((id) => id < before)
    return { data: { result: rest.slice(0, pageSize).map(post), total: rest.length } }
  }
  let feed!: ReturnType<typeof useFeed>
  const setup = () => {
    feed = useFeed({ ask, cache: { read: () => null, write() {} }, isAtTop })
    return () => null
  }
  const phone = await openInPhone({ setup })
  return {
    shown: () => feed.rows.map(({ id }) => id),
    async comeBack() {
      topPage()!.run('renew')
      await phone.settled()
    },
    async scroll(toTop: boolean) {
      isAtTop.value = toTop
      await phone.settled()
    },
    async readOn() {
      while (feed.hasMore) await feed.more()
    },
  }
}

const down = (from: number) => Array.from({ length: from }, (_, i) => from - i)

test('shows posts that one may see again also below the first page, once nobody reads there', async () => {
  let isHidden = true
  const feed = await openFeed(() => down(50).filter((id) => !isHidden || id % 2 === 0))
  await feed.comeBack()
  await feed.readOn()
  expect(feed.shown()).toHaveLength(25)
  await feed.scroll(false)
  isHidden = false
  await feed.comeBack()
  expect(feed.shown().at(-1)).toBe(2)
  await feed.scroll(true)
  await feed.readOn()
  expect(feed.shown()).toEqual(down(50))
})

test('what one publishes shows at once, and hides nothing that friends have posted before', async () => {
  let newest = 30
  const feed = await openFeed(() => down(newest))
  await feed.comeBack()
  await feed.scroll(false)
  newest = 60
  await feed.comeBack()
  for (const id of [61, 62]) {
    vi.spyOn(momentsApi, 'publishMoment').mockResolvedValue(post((newest = id)))
    await moments.publish({ content: '云', url: [] })
  }
  await feed.scroll(true)
  expect(feed.shown().slice(0, 3)).toEqual([62, 61, 30])
  await feed.comeBack()
  await feed.readOn()
  expect(feed.shown()).toEqual(down(62))
})
