import { expect, test, vi } from 'vitest'
import { appServerApi, type SeenProfile, type Topic } from '@/api'
import { barsApi } from '@/api/bars'
import { AppError } from '@/base/errors'
import { appEvents } from '@/host'
import { openInPhone } from '../openInPhone'
import BarDetail from './BarDetail.vue'
import { openTopic } from './topics/topics'

const person = { userId: 'bo', displayName: '波', avatar: '' }
const topic = {
  id: '7',
  title: '卷云',
  content: '',
  url: [],
  createdAt: '',
  simpleUserInfo: person,
  tags: [],
  bbs: { id: '1', name: '看云' },
} as unknown as Topic

test.each([
  ['was deleted meanwhile', new AppError(404, '这条帖子已不存在'), ['这条帖子已不存在看看热门的帖子'], ['7']],
  ['doesn’t come', new AppError(0, '网络错误，请稍后重试'), [], []],
])('a topic of a list that %s', async (_, error, empty, deleted) => {
  vi.spyOn(barsApi, 'getPostsDetail').mockRejectedValue(error)
  vi.spyOn(barsApi, 'getAllFollowUps').mockRejectedValue(error)
  vi.spyOn(appServerApi, 'getOtherUserInfo').mockResolvedValue({} as SeenProfile)
  const heard: string[] = []
  const hear = (id: string) => void heard.push(id)
  appEvents.on('postDeleted', hear)
  const phone = await openInPhone(BarDetail, {})
  heard.length = 0
  await openTopic(topic, 'BarHome')
  await phone.settled()
  appEvents.off('postDeleted', hear)
  expect(
    phone
      .top()
      .findAll('.topic > .empty')
      .map((one) => one.text()),
  ).toEqual(empty)
  expect(phone.top().text().includes('卷云')).toBe(!empty.length)
  expect(heard).toEqual(deleted)
})

test('one "重试" brings a topic and its answers; a like from the list before counts once it is answered', async () => {
  const broken = new AppError(0, '网络错误，请稍后重试')
  const answer = <T>(data: T) => ({ code: 200, msg: '', data })
  const read = vi.spyOn(barsApi, 'getPostsDetail').mockRejectedValue(broken)
  const readFloors = vi.spyOn(barsApi, 'getAllFollowUps').mockRejectedValue(broken)
  vi.spyOn(appServerApi, 'getOtherUserInfo').mockResolvedValue({} as SeenProfile)
  const phone = await openInPhone(BarDetail, { topicId: '8' })
  read.mockResolvedValue(answer({ ...topic, id: '8', hasLike: false, likeNum: 4, floorNum: 0 }))
  readFloors.mockResolvedValue(answer({ result: [], total: 0 }))
  await phone.tap('重试')
  expect(phone.top().text()).toContain('还没有评论')
  appEvents.emit('topicLikeChanged', { topicId: '8', hasLike: true, likeNum: 5 })
  await phone.settled()
  expect(phone.top().find('[aria-label="赞 5"]').exists()).toBe(true)
})

test('a topic that turns out to be gone when one answers it stands there no more, and the answer does', async () => {
  const gone = new AppError(404, '这条帖子已不存在')
  const data = { ...topic, id: '9', hasLike: false, likeNum: 4, floorNum: 0 }
  const read = vi.spyOn(barsApi, 'getPostsDetail').mockResolvedValue({ code: 200, msg: '', data })
  vi.spyOn(barsApi, 'getAllFollowUps').mockResolvedValue({
    code: 200,
    msg: '',
    data: { result: [], total: 0 },
  })
  vi.spyOn(barsApi, 'publishFollowUp').mockRejectedValue(gone)
  const phone = await openInPhone(BarDetail, { topicId: '9' })
  read.mockRejectedValue(gone)
  await phone.tap('说说你的看法')
  await phone.top().get('textarea').setValue('写了很久')
  await phone.tap('发送')
  expect(phone.top().text()).not.toContain('卷云')
  expect(phone.top().get('textarea').element.value).toBe('写了很久')
})

test.each([
  ['one', 6, 1],
  ['some of very many', 150, 50],
])(
  'all replies to an answer can be read, %s, also when somebody has written one meanwhile',
  async (_, count, rest) => {
    const answer = <T>(data: T) => ({ code: 200, msg: '', data })
    const said = { simpleUserInfo: person, toUser: null, createdAt: '' }
    const replies = Array.from({ length: count + 1 }, (_, i) => ({
      ...said,
      id: `${i}`,
      content: `第${i}句`,
    }))
    const comments = { result: replies.slice(1, count - rest + 1), pageNo: 1, pageSize: 5 }
    const floor = { ...said, id: '1', content: '', isLiked: false, likeNum: 0, commentNum: count, comments }
    vi.spyOn(barsApi, 'getPostsDetail').mockResolvedValue(
      answer({ ...topic, id: '10', hasLike: false, likeNum: 4, floorNum: 1 }),
    )
    vi.spyOn(barsApi, 'getAllFollowUps').mockResolvedValue(answer({ result: [floor], total: 1 }))
    vi.spyOn(barsApi, 'getCommentsByPage').mockImplementation(async ({ pageNo, pageSize }) =>
      answer({ result: replies.slice((pageNo - 1) * pageSize, pageNo * pageSize), total: replies.length }),
    )
    const phone = await openInPhone(BarDetail, { topicId: '10' })
    await phone.tap(`展开更多回复(${count - 2})`)
    await phone.tap(`加载更多回复(${rest})`)
    expect(
      phone
        .top()
        .text()
        .match(/\d+(?=句)|收起/g),
    ).toEqual([...replies.map(({ id }) => id), '收起'])
  },
)
