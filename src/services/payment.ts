import type { Paid, Payment, PayType, WxOrder } from '@/api'
import { Config } from '@/base/config'
import { AppError, NoAnswer } from '@/base/errors'
import { logAt } from '@/base/log'
import { session } from '@/base/session'
import { appEvents, confirm, showLoading, toast } from '@/host'
import { pay, type PaymentResult } from '@/host/payment'

declare global {
  interface AppEvents {
    /** what the user has may be more or less than before */
    moneyMoved: []
  }
}

export type PaymentMethod = 'wechat' | 'alipay' | 'balance' | 'coin'

/** How the user wants to pay, as `PaymentSelector` confirms it. */
export interface PaymentChoice {
  method: PaymentMethod
  /** the pay password, with the balance */
  password?: string
}

const payTypes: Record<PaymentMethod, PayType> = { wechat: 2, alipay: 1, balance: 0, coin: 5 }

/**
 * Pays as the user chose. `order` asks the app server for what is bought; it answers an order where a payment app
 * takes the money. Ends when the server has the money and the user what it was for;
 * fails with a text for the user otherwise.
 */
export async function payWith(
  { method, password }: PaymentChoice,
  order: (how: Payment) => Promise<unknown>,
): Promise<Paid> {
  const wait = showLoading(method === 'balance' ? '正在校验密码' : '处理中')
  try {
    const how = { payType: payTypes[method], ...(method === 'balance' && { password }) }
    if (method === 'balance' || method === 'coin') return (await order(how).catch(sayRepeatable)) as Paid
    const made = await order(how)
    if (Object(made).wasPaid) return made as Paid
    const paying = new Promise<PaymentResult>((done, fail) => {
      const failed = () => fail(new AppError(0, '支付失败'))
      if (method === 'wechat') wxpay(made as WxOrder, done, failed)
      else alipay(made as string, done, failed)
    })
    const { isDelivered } = await session.within(paying)
    if (isDelivered === false) throw new AppError(409, '购买没有成功，已付的钱已退回钱包余额')
    return {}
  } finally {
    wait.end()
  }
}

/** Says that a payment has worked, or that it had worked before and was taken once. */
export function sayPaid({ wasPaid }: Paid, words: string) {
  if (wasPaid) toast('刚才那笔已成功，没有再次扣款', { icon: 'success', duration: 3000 })
  else toast(words, { icon: 'success', duration: 1000 })
  appEvents.emit('moneyMoved')
}

/** For a payment that wasn't answered: nobody knows whether it has worked, but a second try pays nothing twice. */
export function sayRepeatable(error: unknown): never {
  if (error instanceof NoAnswer) throw new AppError(0, '网络中断，付款结果未知。请尽快重试，不会重复扣款')
  throw error
}

/** A withdrawal has arrived or failed by then. */
const JOURNEY = 11_000

/**
 * Follows a withdrawal: what is shown of it is read anew when it has ended. Undefined when it wasn't answered: nobody
 * knows whether the money has left, and the user is told the name of the records where that will stand.
 */
export async function followWithdrawal(asked: Promise<Paid>, records: string) {
  const paid = await asked.catch((error) => {
    if (!(error instanceof NoAnswer)) throw error
    appEvents.emit('moneyMoved')
    void confirm({
      title: '暂时不知道结果',
      content: `网络中断，提现申请可能已经提交。请先在“${records}”中查看，再决定是否重新申请。`,
      confirmText: '知道了',
      showCancel: false,
    })
    return undefined
  })
  setTimeout(() => appEvents.emit('moneyMoved'), JOURNEY)
  return paid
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
