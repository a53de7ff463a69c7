import { expect, test, vi } from 'vitest'
import type { Bar, Topic } from '@/api'
import { barsApi } from '@/api/bars'
import { AppError } from '@/base/errors'
import { appEvents } from '@/host'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import BarHome from './BarHome.vue'

const answer = <T>(data: T) => ({ code: 200, msg: '', data })
const creator = { userId: 'an', displayName: '安', avatar: '' }
const bar = { id: '1', name: '看云', fansNum: 3, follow: 1, tags: [], creator } as unknown as Bar
const read = vi.spyOn(barsApi, 'getBbsDetail').mockResolvedValue(answer(bar))
const list = vi.spyOn(barsApi, 'queryBbsTopicList').mockResolvedValue(answer({ result: [], total: 0 }))
installImDouble({ getUserId: () => 'me', getConnectionStatus: () => 0 })

test('counts its topics anew when one is deleted', async () => {
  read.mockResolvedValue(answer({ ...bar, topicNum: 12 }))
  const phone = await openInPhone(BarHome, { id: '1' })
  expect(phone.top().text()).toContain('帖子 12')
  read.mockResolvedValue(answer({ ...bar, topicNum: 11 }))
  appEvents.emit('postDeleted', '7')
  await phone.settled()
  expect(phone.top().text()).toContain('帖子 11')
})

test('a topic that turns out to be gone when one likes it leaves the list', async () => {
  const topic = {
    id: '7',
    title: '卷云',
    content: '',
    url: [],
    tags: [],
    hasLike: false,
    likeNum: 4,
    bbs: bar,
  }
  const row = { ...topic, simpleUserInfo: creator } as unknown as Topic
  list.mockResolvedValueOnce(answer({ result: [row], total: 1 }))
  vi.spyOn(barsApi, 'likeTopic').mockRejectedValue(new AppError(404, '这条帖子已不存在'))
  const phone = await openInPhone(BarHome, { id: '1' })
  expect(phone.top().text()).toContain('卷云')
  await phone.tap('赞 4')
  expect(phone.screen.text()).toContain('这条帖子已不存在')
  expect(phone.top().text()).not.toContain('卷云')
})
