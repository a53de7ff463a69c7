import { ok, Refusal } from '../base/answers'
import { text } from '../base/checks'
import { input } from '../base/input'
import { open } from '../base/signedIn'
import type { Feature } from '../context'
import { written } from './money'
import { findOrder } from './orders'

/**
 * What the payment apps of the trial phones ask. They know an order by its number, which nobody can guess, and not
 * who is signed in to the app that wants to be paid.
 */
export const cashier: Feature = {
  name: 'cashier',

  serve(app, { db, till }) {
    app.get('/phone/cashier', open, (request) => {
      const { title, price, paidAt } = findOrder(db, input(request, { order: text }).order)
      if (paidAt) throw new Refusal(409, '订单已支付')
      return ok({ title, price: written(price) })
    })

    app.post('/phone/cashier', open, (request) => {
      const isDelivered = till.paid(input(request, { order: text }).order)
      return ok({ isDelivered })
    })
  },
}
