import { randomBytes } from 'node:crypto'
import type { Database } from 'libsql'
import type { PaymentOrder, PayType } from '../../src/api/wallet'
import { Refusal } from '../base/answers'
import { first, run } from '../base/sql'
import { written } from './money'

/** What is handed to a payment app. It stays as it was made, whatever changes until it is paid. */
export interface Order {
  userId: string
  /** the name of what is sold */
  goods: string
  title: string
  /** in cents */
  price: number
  /** as JSON */
  terms: string
}

export const orderTables = [
  `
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

/** Makes an order and gives it in the form of the payment app, Alipay or WeChat. */
export function makeOrder(db: Database, order: Order, payType: PayType): PaymentOrder {
  // Whoever knows the number can pay.
  const id = randomBytes(16).toString('hex')
  run(
    db,
    'INSERT INTO purchase (id, userId, goods, title, price, terms, madeAt) VALUES (?, ?, ?, ?, ?, ?, ?)',
    id,
    order.userId,
    order.goods,
    order.title,
    order.price,
    order.terms,
    Date.now(),
  )
  if (payType === 1) {
    const fields = { out_trade_no: id, subject: order.title, total_amount: written(order.price) }
    return String(new URLSearchParams(fields))
  }
  return {
    nonceStr: randomBytes(16).toString('hex'),
    mchId: 'tessaly',
    prepayId: id,
    timestamp: Math.floor(Date.now() / 1000),
    sign: '',
  }
}

export function findOrder(db: Database, id: string) {
  const order = first<Order & { paidAt: number; refunded: number }>(
    db,
    'SELECT * FROM purchase WHERE id = ?',
    id,
  )
  if (!order) throw new Refusal(404, '订单不存在或已关闭')
  return order
}

export function closeOrder(db: Database, id: string, isDelivered: boolean) {
  const sql = 'UPDATE purchase SET paidAt = ?, refunded = ? WHERE id = ?'
  run(db, sql, Date.now(), isDelivered ? 0 : 1, id)
}
