import type { FastifyRequest } from 'fastify'
import type { Database } from 'libsql'
import type { PaymentOrder, PayType } from '../../src/api/wallet'
import { Refusal } from '../base/answers'
import { type Check, text } from '../base/checks'
import { transaction } from '../base/database'
import { input } from '../base/input'
import { payOnce } from '../repeats'
import { move } from './ledger'
import { inGold } from './money'
import { closeOrder, findOrder, makeOrder, type Order } from './orders'
import { createPayPasswords, type PayPasswords } from './payPasswords'

export const payTypes = { balance: 0, alipay: 1, wechat: 2, card: 3, gold: 5 } as const satisfies Record<
  string,
  PayType
>

const isFor = (order: PaymentOrder, by: PayType) =>
  by === (typeof order === 'string' ? payTypes.alipay : payTypes.wechat)

const payType: Check<PayType> = (value) => {
  const given = text(value)
  const found = Object.values(payTypes).find((type) => String(type) === given)
  if (found === undefined) throw new Refusal(400, '请选择支付方式')
  return found
}

/** Something that a feature sells. The till takes the money, the feature hands over what was bought. */
interface Goods<Terms> {
  /** never changes: orders remember by it what they are for */
  name: string
  payTypes: PayType[]
  /** Part of the payment: what it throws takes the payment back. */
  deliver(buyer: string, terms: Terms, price: number): void
}

/** What a buyer is about to pay for. */
interface Bill<Terms> {
  /** as the payment app and the records of the wallet name it */
  title: string
  /** in cents, and never the buyer's word */
  price: number
  /** what `deliver` is told */
  terms: Terms
}

/**
 * Answers a request that carries `payType` and `password`: with an order where a payment app takes the money. Sent
 * again it is paid again only if the buyer no longer `has` the goods.
 */
type Sell<Terms> = (
  request: FastifyRequest,
  bill: () => Bill<Terms>,
  has?: () => boolean,
) => Promise<ReturnType<typeof payOnce>>

export interface Till {
  /** for what leaves a balance without being sold */
  passwords: PayPasswords
  sells<Terms>(goods: Goods<Terms>): Sell<Terms>
  /**
   * A payment app has the money. It may say so late, and more than once. Answers whether the buyer has the goods, and
   * not the money back.
   */
  paid(orderId: string): boolean
}

export function createTill(db: Database): Till {
  const passwords = createPayPasswords(db)
  const shelf = new Map<string, Goods<never>>()

  function take<Terms>(
    goods: Goods<Terms>,
    buyer: string,
    by: PayType,
    { title, price, terms }: Bill<Terms>,
  ) {
    if (!Number.isSafeInteger(price) || price <= 0) throw new TypeError(`${price} cents is no price`)
    if (by === payTypes.wechat || by === payTypes.alipay) {
      const order = { userId: buyer, goods: goods.name, title, price, terms: JSON.stringify(terms) }
      return makeOrder(db, order, by)
    }
    if (by === payTypes.gold) move(db, buyer, 'gold', -inGold(price), title)
    else move(db, buyer, 'balance', -price, title)
    goods.deliver(buyer, terms, price)
    return undefined
  }

  /** The money has left the buyer's payment app: it is theirs, whatever became of the goods. */
  function deliver({ userId, goods, title, price, terms }: Order) {
    try {
      transaction(db, () => shelf.get(goods)!.deliver(userId, JSON.parse(terms) as never, price))
      return true
    } catch (error) {
      console.error(`till: ${goods} can't be delivered`, error)
      move(db, userId, 'balance', price, `${title}未成功，已退回余额`)
      return false
    }
  }

  return {
    passwords,

    sells(goods) {
      shelf.set(goods.name, goods as Goods<never>)
      return async (request, bill, has = () => true) => {
        const { me } = request
        const how = input(request, { payType, password: text })
        if (!goods.payTypes.includes(how.payType)) throw new Refusal(400, '不支持这种支付方式')
        if (how.payType === payTypes.balance) await passwords.check(me, how.password)
        // Who pays in another way now has never seen the order for the first one.
        const stands = (paid?: PaymentOrder) => (paid ? isFor(paid, how.payType) : has())
        return payOnce(db, request, () => take(goods, me, how.payType, bill()), stands)
      }
    },

    paid: (orderId) =>
      transaction(db, () => {
        const order = findOrder(db, orderId)
        if (order.paidAt) return !order.refunded
        const isDelivered = deliver(order)
        closeOrder(db, orderId, isDelivered)
        return isDelivered
      }),
  }
}
