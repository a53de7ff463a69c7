import { expect, test } from 'vitest'
import { avatarDecorationService } from './avatarDecorationService'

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
