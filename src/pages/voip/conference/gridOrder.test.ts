import { expect, it } from 'vitest'
import { inGridOrder } from './gridOrder'

/** "b video" shows themselves, "b screen" their screen, "b listens" is one of the audience; "b" only speaks. */
function person(words: string) {
  const [userId = '', how] = words.split(' ')
  const screenSharing = how === 'screen'
  return {
    words,
    userId,
    screenSharing,
    audience: how === 'listens',
    videoMuted: how !== 'video' && !screenSharing,
  }
}

it.each([
  ['who shows something comes before who only speaks', 'a, b video, c screen', '', 'c screen, b video, a'],
  ['the audience comes last, by id', 'c listens, a listens, b', '', 'b, a listens, c listens'],
  ['everybody looks at the focus first', 'a video, b, c listens', 'c', 'c listens, a video, b'],
  ['at their screen, when they share it', 'a video, b video, b screen', 'b', 'b screen, a video, b video'],
  ['a focus who has left changes nothing', 'b, a', 'z', 'a, b'],
])('%s', (_, given, focus, expected) => {
  const sorted = inGridOrder(given.split(', ').map(person), focus)
  expect(sorted.map(({ words }) => words).join(', ')).toBe(expected)
})
