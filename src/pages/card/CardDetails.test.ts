import { expect, test, vi } from 'vitest'
import { appServerApi, type SeenProfile } from '@/api'
import { cardsApi } from '@/api/cards'
import { blankCard } from '@/components/cards/openCard'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import CardDetails from './CardDetails.vue'

test('a card that only its address names tells its owner’s gender and score, too', async () => {
  installImDouble({ getUserId: () => 'me', getConnectionStatus: () => 0, isMyFriend: () => true })
  const answer = <T>(data: T) => ({ code: 200, msg: '', data })
  vi.spyOn(cardsApi, 'getCardDetail').mockResolvedValue(answer({ ...blankCard(), id: '7', userId: 'bo' }))
  vi.spyOn(appServerApi, 'getUserScore').mockResolvedValue(answer({ score: 4 } as never))
  vi.spyOn(appServerApi, 'getOtherUserInfo').mockResolvedValue({ gender: 1 } as SeenProfile)
  const phone = await openInPhone(CardDetails, { id: '7' })
  expect(phone.top().text()).toContain('评分:4分')
  expect(phone.top().find('[aria-label="男"]').exists()).toBe(true)
})
