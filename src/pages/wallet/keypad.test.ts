import { expect, test } from 'vitest'
import { keypadValue, press } from './keypad'

test.each([
  ['12.005', '12.00', '12.00', '壹拾贰点零零'],
  ['1.20', '1.20', '1.20', '壹点贰零'],
  ['05', '0', '0', ''],
  ['0.5', '0.5', '0.5', '点伍'],
  ['.5.5.', '5.5', '5.5', '伍点伍'],
  ['12.', '12.', '12.', '壹拾贰点'],
  ['1.5x', '1', '1', '壹'],
  ['1x', '', '', ''],
  ['x', '', '', ''],
  ['1001', '1001', '1,001', '壹仟零壹'],
  ['1010', '1010', '1,010', '壹仟零壹拾'],
  ['100000', '100000', '100,000', '壹拾万'],
  ['1000000', '1000000', '1,000,000', '壹佰万'],
  ['9999999', '999999', '999,999', '玖拾玖万玖仟玖佰玖拾玖'],
])('the keys %s give %s, shown as %s', (keys, enterAmount, valueToLocaleString, valueText) => {
  let entered = ''
  for (const key of keys) {
    const next = press(entered, key, { toFixed: 2, maxValue: 1_000_000 })
    if (next !== 'maxValue') entered = next
  }
  const valueNumber = enterAmount && Number(enterAmount)
  expect(keypadValue(entered)).toEqual({ enterAmount, valueNumber, valueToLocaleString, valueText })
})
