import { Config } from '@/base/config'
import { logAt } from '@/base/log'
import { pay, type PaymentResult } from '@/host'

/** What the app server gives for a payment with WeChat. */
interface WxOrder {
  nonceStr: string
  mchId: string | number
  prepayId: string
  timestamp: string | number
  sign: string
}

type OnSuccess = (result: PaymentResult) => void
type OnFail = (error: unknown) => void

/** Exactly one of the two callbacks runs; a cancelled payment has failed. */
export function wxpay(order: WxOrder, onSuccess: OnSuccess, onFail?: OnFail) {
  const orderInfo = {
    appid: Config.WX_APP_ID,
    noncestr: order.nonceStr,
    package: 'Sign=WXPay',
    partnerid: String(order.mchId),
    prepayid: order.prepayId,
    timestamp: String(order.timestamp),
    sign: order.sign,
  }
  return settle(pay('wxpay', orderInfo), onSuccess, onFail)
}

/** `order` is the app server's order text, passed on as it is. */
export function alipay(order: string, onSuccess: OnSuccess, onFail?: OnFail) {
  return settle(pay('alipay', order), onSuccess, onFail)
}

function settle(payment: Promise<PaymentResult>, onSuccess: OnSuccess, onFail?: OnFail) {
  return payment.then(onSuccess, (error) => {
    logAt('error', __AT__, '支付失败：', String(error))
    onFail?.(error)
  })
}
