import { randomBytes } from 'node:crypto'
import type { FastifyRequest } from 'fastify'
import type { Database } from 'libsql'
import type { PaymentOrder, PayType } from '../../src/api/wallet'
import { Refusal } from '../base/answers'
import { type Check, text } from '../base/checks'
import { transaction } from '../base/database'
import { input } from '../base/input'
import { first, run } from '../base/sql'
import { once } from '../repeats'
import { move } from './ledger'
import { inGold, written } from './money'
import { createPayPasswords, type PayPasswords } from './payPasswords'

export const payTypes = { balance: 0, alipay: 1, wechat: 2, card: 3, gold: 5 } as const satisfies Record<
  string,
  PayType
>

const payType: Check<PayType> = (value) => {
  const found = Object.values(payTypes).find((type) => String(type) === String(value))
  if (found === undefined) throw new Refusal(400, '请选择支付方式')
  return found
}

/** Something that a feature sells. The till takes the money, the feature hands over what was bought. */
export interface Goods<Terms> {
  /** never changes: orders remember by it what they are for */
  name: string
  payTypes: PayType[]
  /** Part of the payment: what it throws takes the payment back. */
  deliver(buyer: string, terms: Terms, price: number): void
}

/** What a buyer is about to pay for. */
export interface Bill<Terms> {
  /** as the payment app and the records of the wallet name it */
  title: string
  /** in cents, and never the buyer's word */
  price: number
  /** what `deliver` is told; an order keeps them, whatever changes until it is paid */
  terms: Terms
}

/** Serves a request that carries `payType`, `password` and `requestId`; answers the order for a payment app. */
export type Sell<Terms> = (
  request: FastifyRequest,
  bill: () => Bill<Terms>,
) => Promise<PaymentOrder | undefined>

export interface Till {
  /** for what leaves a balance without being sold */
  passwords: PayPasswords
  sells<Terms>(goods: Goods<Terms>): Sell<Terms>
  /** What a payment app shows of an order that isn't paid yet. */
  order(id: string): { title: string; price: number }
  /**
   * A payment app has the money. It may say so late, and more than once. Answers whether the buyer has the goods, and
   * not the money back.
   */
  paid(id: string): boolean
}

interface OrderRow {
  userId: string
  goods: string
  title: string
  price: number
  terms: string
  paidAt: number
  refunded: number
}

export const tillTables = [
  `
  -- What was ordered and handed to a payment app.
  CREATE TABLE purchase (
    id TEXT PRIMARY KEY,
    userId TEXT NOT NULL,
    goods TEXT NOT NULL,
    title TEXT NOT NULL,
    price INTEGER NOT NULL,
    terms TEXT NOT NULL,
    madeAt INTEGER NOT NULL,
    paidAt INTEGER NOT NULL DEFAULT 0
  );
  CREATE INDEX purchaseOfUser ON purchase (userId)`,
  // what was paid went to the buyer's balance, since the goods could no longer be had
  'ALTER TABLE purchase ADD COLUMN refunded INTEGER NOT NULL DEFAULT 0',
]

export function createTill(db: Database): Till {
  const passwords = createPayPasswords(db)
  const shelf = new Map<string, Goods<never>>()

  function take<Terms>(
    goods: Goods<Terms>,
    buyer: string,
    by: PayType,
    { title, price, terms }: Bill<Terms>,
  ) {
    if (by === payTypes.wechat || by === payTypes.alipay) {
      const id = randomBytes(16).toString('hex')
      run(
        db,
        'INSERT INTO purchase (id, userId, goods, title, price, terms, madeAt) VALUES (?, ?, ?, ?, ?, ?, ?)',
        id,
        buyer,
        goods.name,
        title,
        price,
        JSON.stringify(terms),
        Date.now(),
      )
      return by === payTypes.wechat ? wechatOrder(id) : alipayOrder(id, title, price)
    }
    if (by === payTypes.gold) move(db, buyer, 'gold', -inGold(price), title)
    else move(db, buyer, 'balance', -price, title)
    goods.deliver(buyer, terms, price)
    return undefined
  }

  const find = (id: string) => first<OrderRow>(db, 'SELECT * FROM purchase WHERE id = ?', id)

  return {
    passwords,

    sells(goods) {
      shelf.set(goods.name, goods as Goods<never>)
      return async (request, bill) => {
        const { me } = request
        const how = input(request, { payType, password: text, requestId: text })
        if (!goods.payTypes.includes(how.payType)) throw new Refusal(400, '不支持这种支付方式')
        if (how.payType === payTypes.balance) await passwords.check(me, how.password)
        return once(db, me, how.requestId, () => transaction(db, () => take(goods, me, how.payType, bill())))
      }
    },

    order(id) {
      const order = find(id)
      if (!order) throw new Refusal(404, '订单不存在或已关闭')
      if (order.paidAt) throw new Refusal(409, '订单已支付')
      return { title: order.title, price: order.price }
    },

    paid(id) {
      return transaction(db, () => {
        const order = find(id)
        if (!order) throw new Refusal(404, '订单不存在或已关闭')
        if (order.paidAt) return !order.refunded
        const isDelivered = deliver(order)
        const sql = 'UPDATE purchase SET paidAt = ?, refunded = ? WHERE id = ?'
        run(db, sql, Date.now(), isDelivered ? 0 : 1, id)
        return isDelivered
      })
    },
  }

  /** The money has left the buyer's payment app: it is theirs, whatever became of the goods. */
  function deliver({ userId, goods, title, price, terms }: OrderRow) {
    try {
      transaction(db, () => shelf.get(goods)!.deliver(userId, JSON.parse(terms) as never, price))
      return true
    } catch (error) {
      console.error(`till: ${goods} can't be delivered`, error)
      move(db, userId, 'balance', price, `${title}未成功，已退回余额`)
      return false
    }
  }
}

const wechatOrder = (id: string): PaymentOrder => ({
  nonceStr: randomBytes(16).toString('hex'),
  mchId: 'tessaly',
  prepayId: id,
  timestamp: Math.floor(Date.now() / 1000),
  sign: '',
})

const alipayOrder = (id: string, subject: string, price: number): PaymentOrder =>
  String(new URLSearchParams({ out_trade_no: id, subject, total_amount: written(price) }))
