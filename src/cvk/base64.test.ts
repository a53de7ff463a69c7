/*
 * Checks that texts survive the way to base64 and back, a byte order mark and joined emoji
 * included, and which malformed input is forgiven or refused.
 */
import { expect, it } from 'vitest'
import { fromBase64, toBase64 } from './base64'

it('brings every text back', () => {
  for (const text of ['', 'a', '你好，😀👨‍👩‍👧', '\uFEFF标', '长'.repeat(20_000)])
    expect(fromBase64(toBase64(text))).toBe(text)
  expect(toBase64('你好')).toBe('5L2g5aW9')
})

it('skips foreign characters and missing padding', () => {
  expect(fromBase64('5L2g\r\n5a W9')).toBe('你好')
  expect(fromBase64('YQ')).toBe('a')
})

it('fails on what is no base64 of a text', () => {
  // Five digits leave one over, and its 6 bits can't fill a byte.
  expect(() => fromBase64('YWJjZ')).toThrow("'atob' failed")
  expect(() => fromBase64('//79')).toThrow()
  expect(() => toBase64('\ud83d')).toThrow()
})
