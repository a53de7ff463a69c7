import { expect, test } from 'vitest'
import { withoutLast } from './lastEmoji'

test.each([
  ['a plain emoji', '好😁', '好'],
  ['one with a variation selector', '好✌️', '好'],
  ['a skin tone', '👍👍🏽', '👍'],
  ['joined people', '我👨‍👩‍👧‍👦', '我'],
  ['a flag', '🇨🇳🇯🇵', '🇨🇳'],
  ['a marked emoji of an old draft', '好😁\u200b', '好'],
  ['a letter after an emoji', '😁a', '😁'],
  ['the last one', '😁', ''],
  ['nothing', '', ''],
])('one press deletes %s whole', (_, text, left) => {
  expect(withoutLast(text)).toBe(left)
})
