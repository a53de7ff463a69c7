import type { PaymentMethod } from '@/services/payment'

/** Every way to pay, in the order in which they are offered. */
export const paymentMethods: { id: PaymentMethod; name: string; icon: string }[] = [
  { id: 'wechat', name: '微信支付', icon: '/static/image/icon/wechat.png' },
  { id: 'alipay', name: '支付宝', icon: '/static/image/icon/alipay.png' },
  { id: 'balance', name: '余额支付', icon: '/static/image/icon/balance.png' },
  { id: 'coin', name: '金币支付', icon: '/static/image/chat/jb.png' },
]
