import { expect, test } from 'vitest'
import { piecesOf } from './linkedText'

test.each([
  ['看这个https://a.com/b，很好', ['https://a.com/b']],
  ['官网www.example.com。谢谢', ['http://www.example.com']],
  ['(https://a.com/x(1)) HTTPS://A.COM/?y=1&z=2', ['https://a.com/x(1)', 'HTTPS://A.COM/?y=1&z=2']],
  ['javascript:alert(1) file:///etc/passwd ftp://a.com data:text/html,x //a.com', []],
  ['foo@bar.com <a href="x">', []],
])('%s', (text, urls) => {
  const pieces = piecesOf(text)
  expect(pieces.flatMap(({ url }) => url ?? [])).toEqual(urls)
  expect(pieces.map((piece) => piece.text).join('')).toBe(text)
})
