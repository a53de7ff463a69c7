import { expect, test } from 'vitest'
import { bankLook, grouped, masked } from './bankCards'

test.each([
  ['6225881234567890', '6225 8812 3456 7890', '**** **** **** 7890'],
  ['6225881234567891234', '6225 8812 3456 7891 234', '**** **** **** *** 1234'],
  ['1234', '1234', '1234'],
  ['', '', ''],
])('a card number %s is shown as %s and %s', (cardNo, full, hidden) => {
  expect([grouped(cardNo), masked(cardNo)]).toEqual([full, hidden])
})

test("a bank's look goes by its exact name", () => {
  expect(bankLook('招商银行').bg).toBe('#E84938')
  expect(bankLook('招商银行 ')).toEqual(bankLook('constructor'))
})
