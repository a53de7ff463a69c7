import { expect, it } from 'vitest'
import { validateFee } from './fee'

it.each([
  ['', ''],
  ['0', '1'],
  ['.', '1'],
  ['元', '1'],
  ['050', '50'],
  ['12.', '12.'],
  ['12.5', '12.5'],
  ['12.345', '12.34'],
  ['1e3', '1'],
  [' 1200.50 ', '1200.50'],
  ['-5', '1'],
  ['6000.01', '6000'],
  ['7000', '6000'],
])('%j becomes %j', (typed, kept) => {
  expect(validateFee(typed)).toBe(kept)
})
