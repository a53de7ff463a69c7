import { expect, test, vi } from 'vitest'
import { appServerApi } from '@/api'
import { session } from '@/base/session'
import { avatarDecorationService, noDecorations } from './avatarDecorationService'

test.each([
  ['/a.png', {}, '/a.png'],
  ['/a.png', { currentAvatarFrame: '', currentAvatarEffect: '' }, '/a.png'],
  ['/a.png', { currentAvatarFrame: 'frame_gold' }, '/a.png?frame=frame_gold'],
  ['/avatar?name=林', { currentAvatarEffect: 'glow' }, '/avatar?name=林&effect=glow'],
  [
    '/a.png',
    { currentAvatarFrame: 'frame_gold', currentAvatarEffect: 'glow' },
    '/a.png?frame=frame_gold&effect=glow',
  ],
])('the picture %s with %o is at %s', (avatar, worn, url) => {
  expect(avatarDecorationService.getDecoratedAvatarUrl(avatar, worn)).toBe(url)
})

test('what somebody wears shows as last known, is renewed by each reading and follows a change', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  session.begin({ userId: 'me', token: 't', imToken: 't' })
  const ask = vi.spyOn(appServerApi, 'getUserDecorations')
  const equip = vi.spyOn(appServerApi, 'setCurrentAvatarFrame').mockResolvedValue({})
  const read = () => avatarDecorationService.getUserDecorations('me')
  const frame = () => avatarDecorationService.decorationsOf('me').currentAvatarFrame
  const answer = (currentAvatarFrame: string) => {
    ask.mockResolvedValueOnce({ code: 200, msg: '', data: { ...noDecorations, currentAvatarFrame } })
  }

  ask.mockRejectedValueOnce(new Error('no network'))
  expect(await read()).toEqual(noDecorations)
  answer('frame_gold')
  await read()
  ask.mockRejectedValueOnce(new Error('no network'))
  expect((await read()).currentAvatarFrame).toBe('frame_gold')
  answer('frame_heart')
  await read()
  expect(frame()).toBe('frame_heart')

  expect(await avatarDecorationService.setCurrentAvatarFrame('')).toBe(true)
  expect(frame()).toBe('')
  equip.mockRejectedValueOnce(new Error('no network'))
  expect(await avatarDecorationService.setCurrentAvatarFrame('frame_gold')).toBe(false)
  expect(frame()).toBe('')
})
