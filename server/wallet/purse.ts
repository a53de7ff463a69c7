/*
 * Serves the wallet to its owner and sells recharges at the till. The handlers read and write
 * through the ledger, pay passwords go through the till, and a recharge reaches the balance only
 * when its order is reported as paid. The tables for wallets and orders are made here, and closing
 * an account is passed on to `closeWallet`.
 */
import type { BalanceRecord, Wallet } from '../../src/api/wallet'
import { getUser } from '../accounts/users'
import { ok, Refusal } from '../base/answers'
import { text } from '../base/checks'
import { input } from '../base/input'
import { page, paging } from '../base/paging'
import type { Feature } from '../context'
import { closeWallet } from './closing'
import { commissionColumn, findWallet, ledgerTables, move, openWallet, timeText } from './ledger'
import { inYuan, payable } from './money'
import { orderTables } from './orders'
import { payTypes } from './till'
import { withdrawToCard } from './withdrawals'

/** Balance, gold and pay password, the records of the balance, and recharging it. */
export const purse: Feature = {
  name: 'purse',
  tables: [ledgerTables, ...orderTables, commissionColumn],

  serve(app, ctx) {
    const { db, till, codes } = ctx

    app.get('/wallet', ({ me }) => {
      const found = findWallet(db, me)
      // There is no `data` in this answer; that is how a missing wallet differs from an empty one.
      if (!found) return { code: 200, msg: '未开通钱包' }
      const { balance, gold, passwordHash, openId, alipayAccount, realname } = found
      const shown: Wallet = {
        balance: inYuan(balance),
        gold,
        hasPassword: !!passwordHash,
        openId,
        alipayAccount,
        realname,
      }
      return ok(shown)
    })

    app.post('/wallet/new', ({ me }) => {
      openWallet(db, me)
      return ok()
    })

    app.post('/wallet/pwd', async (request) => {
      const { me } = request
      const { pwd, code } = input(request, { pwd: text, code: text })
      if (!/^\d{6}$/.test(pwd)) throw new Refusal(400, '支付密码为6位数字')
      // The code is used up only if there is a password to replace; a first one needs none.
      await till.passwords.set(request, pwd, () => codes.use(getUser(db, me)!.phone!, code))
      return ok()
    })

    const recharge = till.sells({
      name: 'recharge',
      payTypes: [payTypes.wechat, payTypes.alipay],
      deliver: (buyer, _, price) => move(db, buyer, 'balance', price, '充值'),
    })
    app.post('/wallet/charge', (request) => {
      const { amount, payType } = input(request, { amount: payable, payType: text })
      // Card is the one way that takes money out: the same route then withdraws, and `recharge`
      // would refuse the type.
      if (payType === String(payTypes.card)) return withdrawToCard(ctx, request)
      return recharge(request, () => ({ title: '余额充值', price: amount, terms: {} }))
    })

    app.get('/wallet/page', (request) => {
      // Entries are signed cents: -550 is shown as "5.50" and "out". The id puts entries of the
      // same millisecond in a fixed order.
      const records = page<BalanceRecord>(
        db,
        input(request, paging),
        `SELECT id, ${timeText} AS createTime, description, printf('%.2f', abs(amount) / 100.0) AS amount,
           iif(amount > 0, 'in', 'out') AS transactionType
         FROM entry WHERE userId = ? AND holding = 'balance' ORDER BY time DESC, id DESC`,
        request.me,
      )
      return ok(records)
    })
  },

  forget: closeWallet,
}
