import { beforeEach, expect, test, vi } from 'vitest'
import type { OwnProfile } from '@/api'
import { errorText } from '@/base/errors'
import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { EventType, UserInfo } from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'
import { handlers } from './events'
import { userStore } from './userStore'

const request = vi.hoisted(() => vi.fn())
vi.mock('@/host/http', () => ({ request, uploadFile: vi.fn() }))
installImDouble({ getUserId: () => 'ann', getUserInfo: (uid) => ({ uid }) })

const answer = (fields: object) =>
  request.mockResolvedValueOnce({ status: 200, data: { code: 200, ...fields } })
const ann = { userId: 'ann', displayName: '安', signature: '早' } as OwnProfile

beforeEach(() => {
  session.end('signed-out')
  setStorageItem('userId', 'ann')
  setStorageItem('userInfo', ann)
  session.begin({ userId: 'ann', token: 'a', imToken: 'i' })
  request.mockReset()
})

test('a profile shows as last known until the server has told more, and leaves with its user', async () => {
  expect([userStore.state.userInfo, await userStore.getUserInfo()]).toEqual([ann, ann])
  expect(request).not.toHaveBeenCalled()

  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'warn').mockReturnValue()
  request.mockRejectedValueOnce(new Error('offline'))
  expect(await userStore.getUserInfo(true)).toBeUndefined()
  expect(userStore.state.userInfo).toEqual(ann)

  const renamed = { ...ann, displayName: '安安' }
  answer({ data: renamed })
  await userStore.getUserInfo(true)
  expect([userStore.state.userInfo, getStorageItem('userInfo')]).toEqual([renamed, renamed])
  session.end('unauthorized')
  expect(userStore.state.userInfo).toBeNull()
})

test('a save sends what it was given, also what this phone took for unchanged, and counts once it was taken', async () => {
  answer({ code: 500, msg: '签名不可用' })
  expect(await userStore.completeUserInfo({ signature: '坏' }).catch(errorText)).toBe('签名不可用')
  expect(userStore.state.userInfo).toEqual(ann)
  answer({})
  await userStore.completeUserInfo({ signature: '早' })
  expect(request.mock.lastCall![0].body).toEqual({ signature: '早' })
})

test('an answer from before a save does not take the save back', async () => {
  let tell!: (answer: object) => void
  request.mockReturnValueOnce(new Promise((done) => (tell = done)))
  const asked = userStore.getUserInfo(true)
  answer({})
  await userStore.completeUserInfo({ signature: '晚' })
  tell({ status: 200, data: { code: 200, data: ann } })
  expect(await asked).toMatchObject({ signature: '晚' })
})

test('what another phone of the user changed arrives here', async () => {
  answer({ data: { ...ann, signature: '晚' } })
  handlers[EventType.UserInfosUpdate]!([Object.assign(new UserInfo(), { uid: 'ann' })])
  await vi.waitFor(() => expect(userStore.state.userInfo?.signature).toBe('晚'))
})
