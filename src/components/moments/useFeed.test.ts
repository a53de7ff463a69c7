import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import type { Moment } from '@/api'
import { momentsApi } from '@/api/moments'
import { change } from '@/api/upToDate'
import { topPage } from '@/host/pages'
import { openInPhone } from '@/pages/openInPhone'
import { moments } from '@/store/moments'
import { useFeed } from './useFeed'

const post = (id: number) => ({ id, userInfo: {}, comments: { result: [], total: 0 } }) as unknown as Moment

/** `ROUNDS=300 npx vitest run src/components/moments/useFeed.test.ts` plays for longer. */
const seeds = Array.from({ length: Number(process.env.ROUNDS ?? 20) }, (_, i) => i + 1)

test.each(seeds)('a feed misses no post, and takes none from under its reader (%i)', async (seed) => {
  let last = seed
  const below = (n: number) => (last = (last * 16807) % 2147483647) % n
  let newest = seed * 10_000
  let posts: number[] = []
  let isHidden = false
  const come = (count: number) => Array.from({ length: count }, () => posts.unshift(++newest))
  const there = () => posts.filter((id) => !isHidden || id % 2)
  come(below(90))

  const isAtTop = ref(true)
  /** what stands in the middle of the screen */
  let inSight = 0
  const ask = async ({ pageSize = 0, before = Infinity }) => {
    await Promise.resolve()
    const rest = there().filter((id) => id < before)
    return { data: { result: rest.slice(0, pageSize).map(post), total: rest.length } }
  }
  let feed!: ReturnType<typeof useFeed>
  const setup = () => {
    feed = useFeed({ ask, cache: { read: () => null, write() {} }, isAtTop })
    return () => null
  }
  const phone = await openInPhone({ setup })
  const shown = () => feed.rows.map(({ id }) => id)
  const comeBack = () => topPage()!.run('renew')
  vi.spyOn(momentsApi, 'publishMoment').mockImplementation(() =>
    change(async () => {
      // Nobody hides their own.
      come(1 + (newest % 2))
      return post(newest)
    }),
  )

  const acts = [
    () => come(below(5)),
    () => come(below(50)),
    () => posts.splice(below(posts.length + 1), 1),
    () => (isHidden = !isHidden),
    () => moments.publish({ content: '云', url: [] }).then(() => (inSight = moments.newest!.id)),
    () => feed.more(),
    () => feed.more(),
    comeBack,
    comeBack,
    () => {
      isAtTop.value = !below(3)
      inSight = shown()[below(shown().length)] ?? 0
    },
  ]
  for (let i = 0; i < 50; i++) {
    void acts[below(acts.length)]!()
    if (below(2)) await phone.settled()
    if (!there().includes(inSight)) inSight = 0
    if (inSight && !isAtTop.value) expect(shown()).toContain(inSight)
  }
  await phone.settled()
  comeBack()
  await phone.settled()
  while (feed.hasMore) await feed.more()
  expect(shown()).toEqual(there())
})
