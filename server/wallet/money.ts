import { Refusal } from '../base/answers'
import { type Check, text } from '../base/checks'

/** What one can recharge or spend on gold at once, in cents. */
const MOST = 100_000_000

/** An amount of yuan as text, in cents: digits, at most two decimals, above 0. Nothing is rounded. */
export const money: Check<number> = (value) => {
  const [, yuan, cents = ''] = /^(\d{1,9})(?:\.(\d{1,2}))?$/.exec(text(value)) ?? []
  const amount = Number(yuan ?? 0) * 100 + Number(cents.padEnd(2, '0'))
  if (!amount) throw new Refusal(400, '请输入有效金额')
  return amount
}

/** An amount of yuan that can be paid at once. */
export const payable: Check<number> = (value) => {
  const amount = money(value)
  if (amount > MOST) throw new Refusal(400, '单次最多 1000000 元')
  return amount
}

/** Cents as a number of yuan. */
export const inYuan = (cents: number) => cents / 100

/** Cents as people read them: "9.90". */
export const written = (cents: number) => inYuan(cents).toFixed(2)

/** What a price in cents costs in gold: ten coins to a yuan, always whole ones. */
export const inGold = (cents: number) => Math.ceil(cents / 10)
