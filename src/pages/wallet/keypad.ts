import { thousands } from '@/base/thousands'

/** What an amount keypad reports. */
export interface KeypadValue {
  /** as the page shows it */
  valueToLocaleString: string
  valueNumber: number | ''
  /** in capital numerals */
  valueText: string
  /** as typed */
  enterAmount: string
}

export interface Limits {
  /** digits after the point */
  toFixed: number
  maxValue: number
}

/** What stands there after a key; unchanged when the key isn't taken, "maxValue" when that is for the limit. */
export function press(entered: string, key: string, { toFixed, maxValue }: Limits): string {
  if (key === 'x') return entered.slice(0, -1).replace(/\.$/, '')
  if (key === '.') return entered && !entered.includes('.') ? `${entered}.` : entered
  const decimals = entered.split('.')[1]
  if (entered === '0' || (decimals && decimals.length >= toFixed)) return entered
  return Number(entered + key) > maxValue ? 'maxValue' : entered + key
}

export function keypadValue(entered: string): KeypadValue {
  return {
    valueToLocaleString: thousands(entered),
    valueNumber: entered && Number(entered),
    valueText: inCapitals(entered),
    enterAmount: entered,
  }
}

const numerals = '零壹贰叁肆伍陆柒捌玖'
const units = ['', ...'拾佰仟万拾佰仟亿拾佰仟']

function inCapitals(entered: string) {
  const [whole = '', decimals] = entered.split('.')
  const capital = (digits: string) => [...digits].map((digit) => numerals[Number(digit)]!)
  const read = capital(whole)
    .map((numeral, i) => numeral + units[whole.length - 1 - i])
    .join('')
    .replace(/(零[仟佰拾])+/g, '零')
    .replace(/零+/g, '零')
    .replace(/零(?=[万亿])/g, '')
    .replace('亿万', '亿')
    .replace(/零$/, '')
  return decimals === undefined ? read : `${read}点${capital(decimals).join('')}`
}
