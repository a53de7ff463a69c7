import { expect, test, vi } from 'vitest'
import type { Moment } from '@/api'
import { momentsApi } from '@/api/moments'
import { AppError } from '@/base/errors'
import { moments } from './moments'

const post = (id: number): Moment => ({
  id,
  userInfo: { userId: 'chen', displayName: '陈一舟', avatar: '' },
  content: '云',
  url: [],
  createTime: '2026-12-31T08:00:00.000Z',
  likeUser: [],
  comments: { result: [], total: 0 },
  favoriteCount: 0,
  favoriteId: null,
})
const refused = () => Promise.reject(new AppError(404, '动态已不存在'))

test.each<[what: string, act: (id: number) => Promise<unknown>]>([
  [
    'deleted by the user',
    (id) => {
      vi.spyOn(momentsApi, 'deleteMoment').mockResolvedValue({})
      return moments.remove(id)
    },
  ],
  [
    'looked for in vain',
    (id) => {
      vi.spyOn(momentsApi, 'getMomentDetail').mockImplementation(refused)
      return expect(moments.load(id)).rejects.toThrow('动态已不存在')
    },
  ],
  ['gone when the user likes it', (id) => expect(moments.write(id, refused)).rejects.toThrow('动态已不存在')],
])('a post %s shows no more, and stored pages don’t bring it back', async (_, act) => {
  moments.take([post(1), post(2)])
  await act(1)
  expect(moments.get(1)).toBeUndefined()
  expect(moments.takeOld([post(1), post(2)])).toEqual([2])
  // It is for the user again.
  expect(moments.take([post(1)])).toEqual([1])
  expect(moments.takeOld([post(1)])).toEqual([1])
})

const comment = { momentId: 3, content: '早', createTime: '', sendUser: post(3).userInfo, toUser: null }
const said = (...ids: number[]) => ({ result: ids.map((id) => ({ ...comment, id })), total: ids.length })

test('a comment that is gone leaves the page when somebody answers it', async () => {
  moments.take([{ ...post(3), comments: said(1, 2, 3) }])
  const now = { ...post(3), comments: said(1) }
  vi.spyOn(momentsApi, 'getMomentDetail').mockResolvedValue({ code: 200, msg: '', data: now })
  await expect(moments.comment({ momentId: 3, content: '早', toUserId: 'chen' })).rejects.toThrow()
  await vi.waitFor(() => expect(moments.get(3)!.comments.result.map(({ id }) => id)).toEqual([1]))
})

test('what the user has said stays where they have seen it when those before it come', async () => {
  const shown = () => moments.get(3)!.comments.result.map(({ id }) => id)
  const first = { ...post(3), comments: { ...said(1, 2), total: 4 } }
  moments.take([first])
  vi.spyOn(momentsApi, 'publishMomentComment').mockResolvedValue({ ...comment, id: 5 })
  await moments.comment({ momentId: 3, content: '早' })
  const data = said(1, 2, 3, 4, 5)
  vi.spyOn(momentsApi, 'getMomentComments').mockResolvedValue({ code: 200, msg: '', data })
  await moments.loadComments(3)
  expect(shown()).toEqual([1, 2, 5, 3, 4])
  for (const read of [said(1, 2), said(1, 2, 3, 4)]) {
    moments.take([{ ...first, comments: { ...read, total: 5 } }])
    expect(shown()).toEqual([1, 2, 5, 3, 4])
  }
})

test('no comment is missed when somebody deletes others while one reads on, or looks elsewhere', async () => {
  let ids = Array.from({ length: 202 }, (_, i) => i + 1)
  moments.take([{ ...post(4), comments: { ...said(...ids.slice(0, 50)), total: 202 } }])
  vi.spyOn(momentsApi, 'getMomentComments').mockImplementation(async ({ pageNo = 1, pageSize = 10 }) => ({
    code: 200,
    msg: '',
    data: { ...said(...ids.slice((pageNo - 1) * pageSize, pageNo * pageSize)), total: ids.length },
  }))
  for (const gone of [7, 8, 9, 10]) {
    ids = ids.filter((id) => id !== gone)
    await moments.loadComments(4)
  }
  expect(moments.get(4)!.comments).toEqual({ ...said(...ids), total: ids.length })

  ids = [...ids.filter((id) => id !== 100), 203]
  const now = { ...post(4), comments: { ...said(...ids.slice(0, 50)), total: ids.length } }
  vi.spyOn(momentsApi, 'getMomentDetail').mockResolvedValue({ code: 200, msg: '', data: now })
  await moments.load(4)
  expect(moments.get(4)!.comments).toEqual({ ...said(...ids), total: ids.length })
})
