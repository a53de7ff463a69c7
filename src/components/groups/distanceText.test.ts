import { expect, test } from 'vitest'
import { distanceText } from './distanceText'

test.each([
  [undefined, '未知'],
  [0, '未知'],
  [0.35, '350米'],
  [0.999, '999米'],
  [1, '1.0km'],
  [2.345, '2.3km'],
])('%s kilometres are %s', (kilometres, text) => {
  expect(distanceText(kilometres)).toBe(text)
})
