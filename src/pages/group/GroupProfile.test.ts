import { expect, it, vi } from 'vitest'
import { cardsApi } from '@/api/cards'
import { blankCard } from '@/components/cards/openCard'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import GroupProfile from './GroupProfile.vue'

const wall = Array.from({ length: 50 }, (_, i) => ({
  ...blankCard(),
  id: `${i}`,
  userId: `u${i}`,
  name: `第 ${i} 位`,
}))

it('shows all fifty cards as one reads on, and searches those that nobody has read yet', async () => {
  installImDouble({
    getUserId: () => 'u0',
    getConnectionStatus: () => 0,
    isMyFriend: (id) => id === 'u1',
    getUserInfo: (uid) => ({ uid, displayName: '小一', portrait: 'new.png' }),
  })
  // The end of the list is always in sight.
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(private seen: (entries: { isIntersecting: boolean }[]) => void) {}
      observe = () => this.seen([{ isIntersecting: true }])
      disconnect() {}
    },
  )
  vi.spyOn(cardsApi, 'getMyCard').mockResolvedValue({ code: 200, msg: '', data: [] })
  vi.spyOn(cardsApi, 'getUserCard').mockImplementation(
    async ({ pageNo = 1, pageSize = 20, keyword = '' }) => {
      const found = wall.filter(({ name }) => name.includes(keyword))
      const result = found.slice((pageNo - 1) * pageSize, pageNo * pageSize)
      return { code: 200, msg: '', data: { result, total: found.length } }
    },
  )
  const phone = await openInPhone(GroupProfile, { groupId: 'hike' })
  const shown = () => phone.top().findAll('article')
  await vi.waitFor(() => expect(shown()).toHaveLength(50))
  // A friend's picture is that of now, the name is the card's own.
  expect(shown()[1]!.get('img').attributes('src')).toBe('new.png')
  expect(shown()[1]!.get('bdi').text()).toBe('第 1 位')

  await phone.tap('搜索')
  await phone.top().get('input').setValue('第 47')
  await vi.waitFor(() => expect(shown().map((one) => one.get('bdi').text())).toEqual(['第 47 位']))
  await phone.tap('关闭搜索')
  await vi.waitFor(() => expect(shown()).toHaveLength(50))
})

it('offers one’s own cards no more once one has been shown, also when it is withdrawn', async () => {
  installImDouble({ getUserId: () => 'me', getConnectionStatus: () => 0 })
  const answer = <T>(data: T) => ({ code: 200, msg: '', data })
  vi.spyOn(cardsApi, 'getMyCard').mockResolvedValue(answer([{ ...blankCard(), id: '1', userId: 'me' }]))
  vi.spyOn(cardsApi, 'getUserCard').mockResolvedValue(answer({ result: [], total: 0 }))
  vi.spyOn(cardsApi, 'setCardIntoGroup').mockResolvedValue({})
  const phone = await openInPhone(GroupProfile, { groupId: 'hike' })
  await phone.tap('立即展示')
  expect(phone.screen.text()).toContain('已在群内展示该名片')
  expect(phone.top().find('[role="dialog"]').exists()).toBe(false)
})
