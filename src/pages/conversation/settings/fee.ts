const [LEAST, MOST] = [1, 6000]

/** A fee as far as it can be typed: at most two decimals, and never out of bounds. */
export function validateFee(typed: string) {
  if (!typed) return ''
  const [digits = ''] = /^\d+(\.\d{0,2})?/.exec(typed.trim()) ?? []
  if (Number(digits) > MOST) return String(MOST)
  return Number(digits) < LEAST ? String(LEAST) : digits.replace(/^0+/, '')
}
