/*
 * Makes gold one of the till's goods and opens the route that sells it. The route names only an
 * amount; the till takes the money, then `deliver` books coins worked out from the price paid.
 */
import { Refusal } from '../base/answers'
import { input } from '../base/input'
import type { Feature } from '../context'
import { move } from './ledger'
import { inGold, payable } from './money'
import { payTypes } from './till'

/** Gold for money: ten coins to a yuan. */
export const gold: Feature = {
  name: 'gold',

  serve(app, { db, till }) {
    const buyGold = till.sells({
      name: 'gold',
      payTypes: [payTypes.wechat, payTypes.alipay, payTypes.balance],
      deliver: (buyer, _, price) => move(db, buyer, 'gold', inGold(price), '购买金币'),
    })

    app.post('/wallet/charge/gold', (request) => {
      const { amount } = input(request, { amount: payable })
      // The amount is in cents: 150 is refused, 500 buys 50 coins.
      if (amount % 100) throw new Refusal(400, '请输入整数金额')
      return buyGold(request, () => ({ title: `购买${inGold(amount)}金币`, price: amount, terms: {} }))
    })
  },
}
