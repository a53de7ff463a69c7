import { expect, test } from 'vitest'
import { typedNumber } from './typedNumber'

test.each([
  ['138 0000-0001', '13800000001'],
  ['+86 138 0000 0001', '13800000001'],
  ['0086 138-0000-0001', '13800000001'],
  ['8613', '8613'],
  ['138000000012', '13800000001'],
])('%s is the number %s', (pasted, number) => expect(typedNumber(pasted)).toBe(number))
