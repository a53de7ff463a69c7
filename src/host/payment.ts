import { hideLoading, patienceSignal } from './dialogs'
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
 * Whoever waits does so until the cashier shows, and sees none after having stopped that.
 */
export async function tryPayment<T>(
  purchase: { at: string; title: string; price: string },
  report: () => Promise<T>,
): Promise<T> {
  let reporting: Promise<T> | undefined
  const paid = () => (reporting ??= report())
  const patience = patienceSignal()
  const load = async () => {
    const cashier = await import('./shell/TrialCashier.vue')
    patience?.throwIfAborted()
    hideLoading()
    return cashier
  }
  const failed = await showOverlay(load, { ...purchase, paid })
  if (reporting) return reporting
  throw new Error(failed ? 'requestPayment:fail' : 'requestPayment:fail cancel')
}
