import { expect, test } from 'vitest'
import { ref } from 'vue'
import type { Moment } from '@/api'
import { topPage } from '@/host/pages'
import { openInPhone } from '@/pages/openInPhone'
import { useFeed } from './useFeed'

test('shows posts that one may see again also below the first page, once nobody reads there', async () => {
  const isAtTop = ref(true)
  let isHidden = false
  const posts = Array.from({ length: 50 }, (_, i) => ({ id: 50 - i, comments: { result: [], total: 0 } }))
  const ask = async ({ pageSize = 0, before = Infinity }) => {
    const rest = posts.filter(({ id }) => id < before && !(isHidden && id % 2))
    return { data: { result: rest.slice(0, pageSize) as unknown as Moment[], total: rest.length } }
  }
  let feed!: ReturnType<typeof useFeed>
  const setup = () => {
    feed = useFeed({ ask, cache: { read: () => null, write() {} }, isAtTop })
    return () => null
  }
  const phone = await openInPhone({ setup })
  const comeBack = async () => {
    topPage()!.run('renew')
    await phone.settled()
  }
  const readOn = async () => {
    while (feed.hasMore) await feed.more()
    return feed.rows.length
  }

  isHidden = true
  await comeBack()
  expect(await readOn()).toBe(25)
  isAtTop.value = false
  isHidden = false
  await comeBack()
  expect(feed.rows.at(-1)!.id).toBe(2)
  isAtTop.value = true
  await phone.settled()
  expect(await readOn()).toBe(50)
})
