import { expect, test, vi } from 'vitest'
import type { Moment } from '@/api'
import { momentsApi } from '@/api/moments'
import { AppError } from '@/base/errors'
import { topPage } from '@/host/pages'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import MomentsDetail from './MomentsDetail.vue'

const like = vi.hoisted(() => vi.fn())
vi.mock('@/api/moments', async (load) => {
  const { momentsApi: real } = await load<typeof import('@/api/moments')>()
  return { momentsApi: { ...real, toggleMomentLike: like } }
})

test.each([
  ['is gone', new AppError(404, '动态已不存在'), '动态已不存在', false],
  ['doesn’t come', new AppError(0, '网络错误，请稍后重试'), '网络错误，请稍后重试', true],
])(
  'a post that %s says so, and is offered again only where that can help',
  async (_, error, words, again) => {
    vi.spyOn(momentsApi, 'getMomentDetail').mockRejectedValue(error)
    const phone = await openInPhone(MomentsDetail, { momentId: '7' })
    const empty = phone.top().get('.empty')
    expect([empty.get('h2').text(), empty.find('button').exists()]).toEqual([words, again])
  },
)

async function openMoment(id: number) {
  installImDouble({
    getUserId: () => 'me',
    getUserInfo: (uid) => ({ uid, displayName: '我' }),
    getConnectionStatus: () => 0,
  })
  const moment = {
    id,
    content: '云',
    url: [],
    createTime: '',
    likeUser: [],
    comments: { result: [], total: 0 },
  }
  const userInfo = { userId: 'chen', displayName: '陈一舟', avatar: '' }
  const data = { ...moment, userInfo } as unknown as Moment
  const read = vi.spyOn(momentsApi, 'getMomentDetail').mockResolvedValue({ code: 200, msg: '', data })
  return { read, phone: await openInPhone(MomentsDetail, { momentId: String(id) }) }
}

test('what was typed about a post stays when that is gone', async () => {
  const { read, phone } = await openMoment(9)
  await phone.tap('说点什么吧...')
  await phone.top().get('textarea').setValue('写了很久')
  read.mockRejectedValue(new AppError(404, '动态已不存在'))
  topPage()!.run('renew')
  await phone.settled()
  expect(phone.top().text()).toContain('动态已不存在')
  expect(phone.top().get('textarea').element.value).toBe('写了很久')
})

test('says that the post is liked, and that it is no more, once the server has it so', async () => {
  const { phone } = await openMoment(8)
  like.mockRejectedValueOnce(new AppError(500, '操作失败'))
  await phone.tap('赞 0')
  expect(phone.screen.text()).toContain('操作失败')
  like.mockResolvedValueOnce({ on: true, count: 1 })
  await phone.tap('赞 0')
  expect(phone.screen.text()).toContain('点赞成功')
  like.mockResolvedValueOnce({ on: false, count: 0 })
  await phone.tap('赞 1')
  expect(phone.screen.text()).toContain('已取消点赞')
})
