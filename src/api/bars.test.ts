import { expect, it, vi } from 'vitest'
import { session } from '@/base/session'
import { barsApi } from './bars'

const request = vi.hoisted(() => vi.fn())
vi.mock('@/host', async (original) => ({ ...(await original<object>()), request }))
session.begin({ userId: 'ann', token: 'secret', imToken: 'im' })

const answer = (data: unknown) =>
  request.mockResolvedValue({ status: 200, data: { code: 200, msg: '', data } })
const author = { userId: 'gu', displayName: '顾南', avatar: '' }

it('reads topics of servers that name things differently', async () => {
  answer({
    topicId: 7,
    bbsId: 3,
    bbsName: '看云',
    userInfo: author,
    createTime: 'Fri Jan 01 08:00:00 CST 2027',
    ipLocation: 'null·null',
    likeNum: '7',
    url: null,
  })
  const { data } = await barsApi.getPostsDetail('7')
  expect(data).toMatchObject({
    id: '7',
    bbs: { id: '3', name: '看云', fansNum: 0 },
    simpleUserInfo: author,
    ipAddress: '未知',
    likeNum: 7,
    hasLike: false,
    url: [],
    tags: [],
  })
  expect(new Date(data.createdAt).toISOString()).toBe('2027-01-01T00:00:00.000Z')
})

it('reads floors and replies alike', async () => {
  const reply = { commentId: 2, sendUser: author, content: '哪天', createTime: '2027-01-01' }
  answer({ result: [{ floorId: 5, simpleUserInfo: author, comments: { result: [reply] } }], total: 1 })
  const { data } = await barsApi.getAllFollowUps({ topicId: '7', order: '1', pageNo: 1, pageSize: 10 })
  expect(data).toMatchObject({
    total: 1,
    result: [
      { id: '5', comments: { result: [{ id: '2', simpleUserInfo: author, createdAt: '2027-01-01' }] } },
    ],
  })
})
