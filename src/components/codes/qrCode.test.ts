import { expect, test } from 'vitest'
import { qrPath, scannable } from './qrCode'

test.each([
  ['#1f2a44', '#1f2a44'],
  ['#386bf6', '#386bf6'],
  ['#FFEEAD', '#9e946b'],
  ['#ffffff', '#949494'],
])('%s is drawn as %s, which a scanner tells from white', (colour, ink) => {
  expect(scannable(colour)).toBe(ink)
})

test('the picture in the middle hides no more than the code can do without', () => {
  const { size, middle } = qrPath('http://127.0.0.1:4100/?UserID=0123456789abcdef')
  expect((middle / (size - 8)) ** 2).toBeLessThan(0.08)
})
