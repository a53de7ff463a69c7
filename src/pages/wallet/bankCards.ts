const looks = new Map(
  Object.entries({
    招商银行: { logo: '/static/bank-logos/cmb.png', bg: '#E84938' },
    工商银行: { logo: '/static/bank-logos/icbc.png', bg: '#C31D21' },
    建设银行: { logo: '/static/bank-logos/ccb.png', bg: '#0055AA' },
    农业银行: { logo: '/static/bank-logos/abc.png', bg: '#319C8B' },
    中国银行: { logo: '/static/bank-logos/boc.png', bg: '#A9171C' },
  }),
)

/** A bank's logo and colour. */
export const bankLook = (bankName: string) =>
  looks.get(bankName) ?? { logo: '/static/bank-logos/default.png', bg: '#5B78A7' }

/** The banks that a card number tells by its first six digits. */
export const banksByPrefix: Record<string, string> = { 622588: '招商银行', 621226: '工商银行' }

/** "6225 8812 3456 7890" */
export const grouped = (cardNo: string) => cardNo.replace(/(.{4})(?=.)/g, '$1 ')

export const lastFour = (cardNo: string) => cardNo.slice(-4)

/** "**** **** **** 7890"; a star for each character but the last four. */
export function masked(cardNo: string) {
  const hidden = cardNo.slice(0, -4)
  return hidden ? `${grouped('*'.repeat(hidden.length))} ${lastFour(cardNo)}` : cardNo
}
