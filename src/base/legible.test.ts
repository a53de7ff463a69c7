import { expect, test } from 'vitest'
import { legible } from './legible'

test.each([
  ['Việt Nam, ครั้งนี้, क्ष्म्य, བསྒྲུབས', 'Việt Nam, ครั้งนี้, क्ष्म्य, བསྒྲུབས'],
  ['👨‍👩‍👧‍👦👍🏽❤️🏴󠁧󠁢󠁥󠁮󠁧󠁿', '👨‍👩‍👧‍👦👍🏽❤️🏴󠁧󠁢󠁥󠁮󠁧󠁿'],
  [`早${'\u0301'.repeat(19_900)}安`, `早${'\u0301'.repeat(20)}安`],
  [`e${'\u0301'.repeat(499)}`, `e${'\u0301'.repeat(20)}`],
  [`👍${'🏽'.repeat(9000)}`, `👍${'🏽'.repeat(20)}`],
  [`a${'\u064b\u2060'.repeat(9000)}`, `a${'\u064b\u2060'.repeat(10)}`],
])('%#', (text, shown) => expect(legible(text)).toBe(shown))
