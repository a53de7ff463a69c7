import { expect, test, vi } from 'vitest'
import type { Bar } from '@/api'
import { barsApi } from '@/api/bars'
import { appEvents } from '@/host'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import BarHome from './BarHome.vue'

test('counts its topics anew when one is deleted', async () => {
  installImDouble({ getUserId: () => 'me', getConnectionStatus: () => 0 })
  const answer = <T>(data: T) => ({ code: 200, msg: '', data })
  const creator = { userId: 'an', displayName: '安', avatar: '' }
  const bar = { id: '1', name: '看云', fansNum: 3, follow: 1, tags: [], creator } as unknown as Bar
  const read = vi.spyOn(barsApi, 'getBbsDetail').mockResolvedValue(answer({ ...bar, topicNum: 12 }))
  vi.spyOn(barsApi, 'queryBbsTopicList').mockResolvedValue(answer({ result: [], total: 0 }))
  const phone = await openInPhone(BarHome, { id: '1' })
  expect(phone.top().text()).toContain('帖子 12')
  read.mockResolvedValue(answer({ ...bar, topicNum: 11 }))
  appEvents.emit('postDeleted', '7')
  await phone.settled()
  expect(phone.top().text()).toContain('帖子 11')
})
