import { expect, test, vi } from 'vitest'
import { appServerApi, type SeenProfile } from '@/api'
import { barsApi } from '@/api/bars'
import { installImDouble } from '@/native/im/testDouble'
import { openInPhone } from '../openInPhone'
import SelfHome from './SelfHome.vue'

test('says what a person says of themselves, and whether one follows them', async () => {
  installImDouble({
    getUserId: () => 'me',
    getUserInfo: (uid) => ({ uid }),
    getConnectionStatus: () => 0,
    isMyFriend: () => false,
  })
  const profile = { signature: '带着相机走路', followed: true } as SeenProfile
  vi.spyOn(appServerApi, 'getOtherUserInfo').mockResolvedValue(profile)
  vi.spyOn(barsApi, 'getUserCreatedBars').mockResolvedValue({
    code: 200,
    msg: '',
    data: { result: [], total: 0 },
  })
  vi.spyOn(appServerApi, 'toggleUserFollow').mockResolvedValue({ on: false, count: 0 })
  const phone = await openInPhone(SelfHome, { userId: 'chen' })
  expect(phone.top().text()).toContain('带着相机走路')
  await phone.tap('已关注')
  expect(phone.top().get('.follow').text()).toBe('关注')
})
