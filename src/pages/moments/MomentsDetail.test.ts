import { expect, test, vi } from 'vitest'
import { momentsApi } from '@/api/moments'
import { AppError } from '@/base/errors'
import { openInPhone } from '../openInPhone'
import MomentsDetail from './MomentsDetail.vue'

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
