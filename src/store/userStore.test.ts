import { expect, test, vi } from 'vitest'
import type { OwnProfile } from '@/api'
import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { installImDouble } from '@/native/im/testDouble'
import { userStore } from './userStore'

const request = vi.hoisted(() => vi.fn())
vi.mock('@/host/http', () => ({ request, uploadFile: vi.fn() }))
installImDouble()

test('a profile shows as last known until the server has told more, and leaves with its user', async () => {
  session.begin({ userId: 'ann', token: 'a', imToken: 'i' })
  // whoever has chosen no cover has none
  const known = { userId: 'ann', displayName: '安' } as OwnProfile
  setStorageItem('userInfo', known)
  expect(await userStore.getUserInfo()).toEqual(known)
  expect(request).not.toHaveBeenCalled()

  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'warn').mockReturnValue()
  request.mockRejectedValueOnce(new Error('offline'))
  expect(await userStore.getUserInfo(true)).toBeUndefined()
  expect(userStore.state.userInfo).toEqual(known)

  const renamed = { ...known, displayName: '安安' }
  request.mockResolvedValueOnce({ status: 200, data: { code: 200, data: renamed } })
  await userStore.getUserInfo(true)
  expect([userStore.state.userInfo, getStorageItem('userInfo')]).toEqual([renamed, renamed])
  session.end('unauthorized')
  expect(userStore.state.userInfo).toBeNull()
})
