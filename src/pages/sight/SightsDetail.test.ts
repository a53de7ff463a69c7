import { expect, test, vi } from 'vitest'
import { appServerApi, type Moment, type SeenProfile } from '@/api'
import { momentsApi } from '@/api/moments'
import { openInPhone } from '../openInPhone'
import SightsDetail from './SightsDetail.vue'

test('a sight that comes after its page knows that its author is followed, and its age in days', async () => {
  vi.spyOn(appServerApi, 'getOtherUserInfo').mockResolvedValue({ followed: true } as SeenProfile)
  const moment: Moment = {
    id: 7,
    userInfo: { userId: 'chen', displayName: '陈一舟', avatar: '' },
    content: '山顶',
    url: [],
    createTime: new Date(Date.now() - 25 * 3600_000).toISOString(),
    likeUser: [],
    comments: { result: [], total: 0 },
    favoriteCount: 0,
    favoriteId: null,
  }
  vi.spyOn(momentsApi, 'getMomentDetail').mockResolvedValue({ code: 200, msg: '', data: moment })
  const phone = await openInPhone(SightsDetail, { id: '7' })
  expect(phone.top().get('.follow').text()).toBe('已关注')
  expect(phone.top().get('article > time').text()).toBe('1天前')
})
