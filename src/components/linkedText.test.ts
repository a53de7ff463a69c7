import { expect, test } from 'vitest'
import { piecesOf } from './linkedText'

test.each([
  ['看这个https://a.com/b，很好', ['https://a.com/b']],
  ['官网www.example.com。谢谢', ['http://www.example.com']],
  ['(https://a.com/x(1)) HTTPS://A.COM/?y=1&z=2', ['https://a.com/x(1)', 'HTTPS://A.COM/?y=1&z=2']],
  ['javascript:alert(1) file:///etc/passwd ftp://a.com data:text/html,x //a.com', []],
  ['https://zh.wikipedia.org/wiki/北京市，很大', ['https://zh.wikipedia.org/wiki/北京市']],
  ['和/或zh.wikipedia.org/wiki/北京市。', ['http://zh.wikipedia.org/wiki/北京市']],
  ['https://a.com/s?q=徒步&p=2 https://a.com/b谢谢', ['https://a.com/s?q=徒步&p=2', 'https://a.com/b']],
  ['https://谢谢 readme.md a.py和www.gov.md', ['http://www.gov.md']],
  ['foo@bar.com <a href="x">', []],
  ['ب'.repeat(900), []],
])('%s', (text, urls) => {
  const pieces = piecesOf(text)
  expect(pieces.flatMap(({ url }) => url ?? [])).toEqual(urls)
  expect(pieces.map((piece) => piece.text).join('')).toBe(text)
  expect(Math.max(...pieces.map((piece) => piece.text.length))).toBeLessThanOrEqual(200)
})

test.each([`https://a.com/${'x1-'.repeat(130)}`, '👨‍👩‍👧‍👦'.repeat(40), 'น้ำ'.repeat(100)])(
  '%s stays whole',
  (text) => {
    expect(piecesOf(text)).toHaveLength(1)
  },
)

test('a joined word is cut between letters, never before a mark', () => {
  const pieces = piecesOf('بَ\u200d'.repeat(900))
  expect(pieces.map(({ text }) => text.length)).toEqual([600, 600, 600, 600, 300])
})
