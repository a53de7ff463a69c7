interface Terms {
  /** of the amount */
  feeRate?: number
  /** in yuan, as the fee itself */
  feeMin?: number
  feeMax?: number
}

/** Of the balance, to a bank card. The other ways cost nothing. */
export const cardTerms = { feeRate: 0.006 }

/** What of an amount doesn't arrive: whole cents, between the least and the most that there is. */
export function withdrawalFee(amount: number, { feeRate, feeMin, feeMax }: Terms) {
  if (!feeRate || !(amount > 0)) return 0
  const fee = Math.round(Number((amount * feeRate * 100).toFixed(4))) / 100
  return Math.min(Math.max(fee, feeMin || 0), feeMax || Infinity)
}
