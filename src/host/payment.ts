import { waiting } from './dialogs'
import { fetchOrSay } from './fetchOrSay'
import { askLocalServer, untilAnswered } from './localServer'
import { showOverlay } from './overlays'

export type PaymentProvider = 'wxpay' | 'alipay'
/** What the payment app answers. */
export interface PaymentResult {
  errMsg: string
  /** false: what was paid for could no longer be had, and the money went to the wallet */
  isDelivered?: boolean
}

const names = { wxpay: '微信支付', alipay: '支付宝' }

/** Has a payment app pay an order. It says "ok" only when the server has heard that the money is there. */
export async function pay(provider: PaymentProvider, order: unknown): Promise<PaymentResult> {
  const number =
    provider === 'wxpay' ? Object(order).prepayid : new URLSearchParams(String(order)).get('out_trade_no')
  const { title, price } = await askLocalServer('cashier', { query: { order: number } })
  const { isDelivered } = await tryPayment({ at: names[provider], title, price }, () =>
    untilAnswered(() => askLocalServer('cashier', { method: 'POST', body: { order: number } })),
  )
  return { errMsg: 'requestPayment:ok', isDelivered }
}

/**
 * No money moves: the user says how the payment ends. A paid one counts when `report` has told whom it concerns.
 * The user waits until the cashier shows, and sees none after having stopped that or gone to another page.
 */
export async function tryPayment<T>(
  purchase: { at: string; title: string; price: string },
  report: () => Promise<T>,
): Promise<T> {
  let reporting: Promise<T> | undefined
  const paid = () => (reporting ??= report())
  const wait = waiting()
  const load = () => import('./shell/TrialCashier.vue')
  await fetchOrSay(load)
  if (!wait || wait !== waiting()) throw new Error('requestPayment:fail cancel')
  wait.end()
  const failed = await showOverlay(`${purchase.at} ¥${purchase.price}`, load, { ...purchase, paid })
  if (reporting) return reporting
  throw new Error(failed ? 'requestPayment:fail' : 'requestPayment:fail cancel')
}
