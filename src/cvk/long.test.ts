/*
 * Pins down how 64-bit whole numbers survive the way between text, two halves and ordinary
 * numbers, and how digits under a JSON key lose and regain their quotes. The sample values sit at
 * the limits: 15 and 16 digits, where toLong switches its way of reading, 2^53 + 1, which an
 * ordinary number can't hold, and the largest signed 64-bit value.
 */
import { expect, it, vi } from 'vitest'
import {
  isLongEqual,
  isLongGreater,
  longToNumber,
  longToString,
  numberizeLongField,
  stringifyLongField,
  toLong,
  uidText,
} from './long'

const largest = '9223372036854775807'

it.each(['0', '-1', '123456789012345', '1234567890123456', '9007199254740993', largest])(
  'reads %s exactly',
  (text) => {
    expect(longToString(text)).toBe(text)
    const { low, high } = toLong(text)
    expect(longToString({ low, high })).toBe(text)
  },
)

it('compares what can be read as a number, and nothing else', () => {
  expect(isLongEqual('5', 5)).toBe(true)
  expect(isLongGreater(largest, 5)).toBe(true)
  for (const none of [undefined, null, '', {}, true]) {
    expect(isLongEqual(none, none)).toBe(false)
    expect(isLongGreater(5, none)).toBe(false)
  }
})

it('gives an ordinary number only when it can hold the value', () => {
  vi.spyOn(console, 'log').mockReturnValue()
  expect(longToNumber('123')).toBe(123)
  expect(longToNumber('9007199254740993')).toBe('9007199254740993')
})

it('makes the digits under a key bare, and quotes them again', () => {
  const text = `{"u":"${largest}","t":"45","in":{"u":"7"},"mu":"1"}`
  const bare = numberizeLongField(text, 'u')
  expect(bare).toBe(`{"u":${largest},"t":"45","in":{"u":7},"mu":"1"}`)
  expect(stringifyLongField(bare, 'u')).toBe(text)
  // A minus sign, a letter among the digits or a space after the colon is enough to leave the text
  // untouched.
  for (const other of ['{"u":"-5"}', '{"u":"12a"}', '{"u": "5"}', ''])
    expect(numberizeLongField(other, 'u')).toBe(other)
  // a text that looks like a key is a text
  const said = JSON.stringify({ d: '"u":"5"' })
  expect(numberizeLongField(said, 'u')).toBe(said)
})

// 4294967301 is 2^32 + 5, hence halves 1 and 5. 2^31 + 5 doesn't fit a signed low half and shows
// as 5 - 2^31, so its own minus follows the dash.
it.each([
  [toLong('4294967301'), '1-5'],
  [toLong(123), '0-123'],
  [toLong(2 ** 31 + 5), '0--2147483643'],
  [{ low: 5 }, '5'],
  ['77', '77'],
])('writes the uid %s as %s in keys', (uid, text) => {
  expect(uidText(uid)).toBe(text)
})
