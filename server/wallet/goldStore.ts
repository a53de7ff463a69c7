/*
 * Plays the app store for a phone and turns its receipts into gold. Buying writes a
 * `storePurchase` row with a random receipt, the phone lists its rows until they are finished, and
 * the charge route finds a row by its receipt and credits the coins. `finished` and `creditedAt`
 * are set by separate requests, so a purchase can be credited and still be listed.
 */
import { randomBytes } from 'node:crypto'
import type { StorePurchase } from '../../src/host/appStore'
import { getUser } from '../accounts/users'
import { ok, Refusal } from '../base/answers'
import { text, upTo } from '../base/checks'
import { transaction } from '../base/database'
import { input } from '../base/input'
import { open } from '../base/signedIn'
import { all, first, run } from '../base/sql'
import type { Feature } from '../context'
import { move } from './ledger'

/** What the store sells, by product id: yuan and the coins that one gets. */
const products: Record<string, { price: number; coins: number }> = {
  gold7: { price: 1, coins: 7 },
  gold42: { price: 6, coins: 42 },
  gold70: { price: 10, coins: 70 },
  gold686: { price: 98, coins: 686 },
  gold2086: { price: 298, coins: 2086 },
  gold3626: { price: 518, coins: 3626 },
}

interface ReceiptRow {
  id: string
  productId: string
  userName: string
  creditedAt: number
}

/**
 * Requests without the header all count as phone "a" and share its purchases.
 */
const phoneOf = (headers: Record<string, unknown>) => String(headers['x-phone'] ?? 'a')

/** The store of the trial iPhones, and the gold for what was bought there. */
export const goldStore: Feature = {
  name: 'goldStore',
  tables: [
    `-- A phone asks for its purchases again until the app has finished them.
     CREATE TABLE storePurchase (
       id TEXT PRIMARY KEY,
       receipt TEXT NOT NULL UNIQUE,
       phone TEXT NOT NULL,
       productId TEXT NOT NULL,
       userName TEXT NOT NULL,
       finished INTEGER NOT NULL DEFAULT 0,
       creditedAt INTEGER NOT NULL DEFAULT 0
     );
     CREATE INDEX unfinishedPurchase ON storePurchase (phone) WHERE finished = 0`,
  ],

  serve(app, { db }) {
    app.get('/phone/store/product', open, (request) => {
      const { productId } = input(request, { productId: text })
      // An inherited name such as "toString" would otherwise be found on the object and pass for a
      // product.
      const product = Object.hasOwn(products, productId) ? products[productId] : undefined
      if (!product) throw new Refusal(404, '没有这件商品')
      return ok({ productid: productId, title: `${product.coins} 金币`, price: product.price })
    })

    app.get('/phone/store/purchases', open, ({ headers }) =>
      ok(
        all<Record<string, string>>(
          db,
          'SELECT id, receipt, productId, userName FROM storePurchase WHERE phone = ? AND finished = 0',
          phoneOf(headers),
        ).map(purchase),
      ),
    )

    app.post('/phone/store/buy', open, (request) => {
      const { id, productId, username } = input(request, {
        id: upTo(100),
        productId: text,
        username: upTo(100),
      })
      // The id is the primary key, so purchases with an empty one would all become the same row.
      if (!id || !Object.hasOwn(products, productId)) throw new Refusal(404, '没有这件商品')
      // Asked again after a lost answer, it is the same purchase.
      const bought = first<Record<string, string>>(
        db,
        `INSERT INTO storePurchase (id, receipt, phone, productId, userName) VALUES (?, ?, ?, ?, ?)
         ON CONFLICT (id) DO UPDATE SET finished = finished RETURNING *`,
        id,
        randomBytes(32).toString('base64url'),
        phoneOf(request.headers),
        productId,
        username,
      )
      // The update on conflict changes nothing, but it makes RETURNING give the row that is
      // already there, where DO NOTHING would give none. A repeated id therefore keeps its first
      // receipt, product and buyer.
      return ok(purchase(bought!))
    })

    app.post('/phone/store/finish', open, (request) => {
      const { id } = input(request, { id: text })
      run(db, 'UPDATE storePurchase SET finished = 1 WHERE id = ?', id)
      return ok()
    })

    app.post('/iap/gold/charge', (request) => {
      const { 'receipt-data': receipt } = input(request, { 'receipt-data': text })
      const bought = first<ReceiptRow>(db, 'SELECT * FROM storePurchase WHERE receipt = ?', receipt)
      if (!bought) throw new Refusal(400, '购买凭证无效')
      const { id, productId, userName, creditedAt } = bought
      // The coins follow from the product stored with the purchase; the request has no say in
      // them.
      const { coins } = products[productId]!
      // A receipt that was credited before skips the booking and gets the same answer, so the app
      // can ask again after a lost one.
      if (!creditedAt) {
        const buyer = getUser(db, userName)
        if (!buyer || buyer.deleted) throw new Refusal(404, '购买者的账号不存在')
        // Both or neither: coins booked without the mark would be booked again with the next
        // request for this receipt.
        transaction(db, () => {
          move(db, userName, 'gold', coins, '购买金币')
          run(db, 'UPDATE storePurchase SET creditedAt = ? WHERE id = ?', Date.now(), id)
        })
      }
      return ok({ coins })
    })
  },
}

/** As the phone's system hands it to the app; state "1" is a purchase that is paid. */
const purchase = ({ id = '', receipt = '', productId = '', userName = '' }): StorePurchase => ({
  transactionIdentifier: id,
  transactionReceipt: receipt,
  transactionState: '1',
  payment: { productid: productId, username: userName },
})
