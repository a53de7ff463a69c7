import { expect, test, vi } from 'vitest'
import type { BarInShort } from '@/api'
import { barsApi } from '@/api/bars'
import { appEvents } from '@/host'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import BarSelect from './BarSelect.vue'
import BarSquarePage from './BarSquarePage.vue'

installImDouble({ getUserId: () => 'me', getConnectionStatus: () => 0 })
const bar: BarInShort = { id: '1', name: '看云', avatar: '', fansNum: 3, topicNum: 5, follow: 0 }
const answer = <T>(data: T) => ({ code: 200, msg: '', data })
const list = vi.spyOn(barsApi, 'queryBbsList')
list.mockImplementation(async () => answer({ result: [{ ...bar }], total: 1 }))
vi.spyOn(barsApi, 'getAllBbsCategories').mockResolvedValue(answer([]))

test('the square counts what the user does on the pages above: joining, a topic more, one less', async () => {
  const phone = await openInPhone(BarSquarePage)
  expect(phone.top().text()).toContain('关注 3')
  appEvents.emit('barFollowStatusChanged', { bbsId: '1', isFollowing: true, fansNum: 4 })
  await phone.settled()
  expect(phone.top().text()).toMatch(/关注 4 · 帖子 5.*已关注/)
  appEvents.emit('barPostPublished', '1')
  await phone.settled()
  expect(phone.top().text()).toContain('帖子 6')
  appEvents.emit('postDeleted', '7', '1')
  await phone.settled()
  expect(phone.top().text()).toContain('帖子 5')
})

test('looks for a name once somebody pauses', async () => {
  const phone = await openInPhone(BarSelect)
  list.mockClear()
  for (const typed of ['云', '云南']) await phone.top().get('input').setValue(typed)
  await vi.waitFor(() => expect(list).toHaveBeenCalled())
  expect(list.mock.calls.map(([{ keyword }]) => keyword)).toEqual(['云南'])
})
