import { chooseAction } from './dialogs'

export type PaymentProvider = 'wxpay' | 'alipay'
/** What the payment app answers. */
export type PaymentResult = Record<string, unknown>

const names = { wxpay: '微信支付', alipay: '支付宝' }

/** The phone's trial cashier: no money moves, and the user says how the payment ends. */
export async function pay(provider: PaymentProvider, _order: unknown): Promise<PaymentResult> {
  const choice = await chooseAction(
    ['确认支付', '让支付失败'],
    `模拟收银台 · ${names[provider]}（不会真的扣款）`,
  )
  if (choice === 0) return { errMsg: 'requestPayment:ok' }
  throw new Error(choice === 1 ? 'requestPayment:fail' : 'requestPayment:fail cancel')
}
