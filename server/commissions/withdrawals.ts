/*
 * Shows a user's commission balance, limits and past payouts, and takes requests for new ones. A
 * request is checked here and handed to payOutOnce with the holding 'commission', by which the
 * list later picks its rows from payout. The config is in yuan but the wallet and payouts are in
 * cents, so the limits are multiplied by 100 where the two meet.
 */
import type { Database } from 'libsql'
import type { CommissionWithdrawal, WithdrawalConfig } from '../../src/api/commission'
import { withdrawalFee } from '../../src/base/withdrawalFee'
import { ok, Refusal } from '../base/answers'
import { text, upTo } from '../base/checks'
import { input } from '../base/input'
import type { Feature } from '../context'
import { findWallet, move, timeText } from '../wallet/ledger'
import { inYuan, money, written } from '../wallet/money'
import { payOutOnce } from '../wallet/payouts'
import { pageOf, pagingOf } from './records'

/**
 * Sent to the app as it stands and also used by the checks below. Raising minAmount therefore
 * raises the balance with which an account can still be closed.
 */
const config: WithdrawalConfig = {
  minAmount: 100,
  maxAmount: 5000,
  feeRate: 0.02,
  feeMin: 1,
  feeMax: 50,
  methods: [
    { type: 1, name: '支付宝', icon: '/static/image/icon/alipay.png' },
    { type: 2, name: '微信', icon: '/static/image/icon/wechat.png' },
    { type: 3, name: '银行卡', icon: '/static/bank-logos/default.png' },
  ],
}

/** What invitations have earned, on its way out. */
export const commissionWithdrawals: Feature = {
  name: 'commissionWithdrawals',

  serve(app, ctx) {
    const { db } = ctx
    app.get('/withdrawal/balance', ({ me }) => ok(inYuan(held(db, me))))

    app.get('/withdrawal/config', () => ok(config))

    app.get('/withdrawal/records', (request) => {
      // Any state below 0 is shown as status 2, with the name 提现失败.
      const records = pageOf<CommissionWithdrawal>(
        db,
        input(request, pagingOf),
        `SELECT id, channel AS withdrawalMethod,
           CASE channel WHEN 1 THEN '支付宝' WHEN 2 THEN '微信' ELSE '银行卡' END AS withdrawalMethodName,
           amount / 100.0 AS amount, fee / 100.0 AS fee, iif(state < 0, 2, state) AS status,
           CASE state WHEN 0 THEN '处理中' WHEN 1 THEN '已到账' ELSE '提现失败' END AS statusName,
           remark, ${timeText} AS createTime
         FROM payout WHERE userId = ? AND holding = 'commission' ORDER BY time DESC, id DESC`,
        request.me,
      )
      return ok(records)
    })

    app.post('/withdrawal/apply', (request) => {
      const { amount, withdrawalMethod, accountInfo } = input(request, {
        amount: money,
        withdrawalMethod: text,
        accountInfo: upTo(100),
      })
      // The method arrives as text, so the number is turned into text to compare.
      const method = config.methods.find(({ type }) => String(type) === withdrawalMethod)
      if (!method) throw new Refusal(400, '请选择提现方式')
      if (!accountInfo.trim()) throw new Refusal(400, '请输入收款账户')
      const { minAmount, maxAmount } = config
      // amount is in cents: 10,000 to 500,000 pass, both ends included.
      if (amount < minAmount * 100 || amount > maxAmount * 100) {
        throw new Refusal(400, `提现金额需要在${minAmount}和${maxAmount}元之间`)
      }
      // The fee is reckoned in yuan and rounded back to whole cents, since a product like 19.99 *
      // 100 falls just short of 1999.
      const fee = Math.round(withdrawalFee(inYuan(amount), config) * 100)
      const payout = { channel: method.type, account: accountInfo, amount, fee }
      return payOutOnce(ctx, request, { ...payout, holding: 'commission' })
    })
  },

  /** What can be withdrawn keeps the account open; less than that ends with it. */
  forget(db, userId) {
    const left = held(db, userId)
    // Exactly 10,000 cents still refuses, because that much can be withdrawn.
    if (left >= config.minAmount * 100) throw new Refusal(409, `还有 ${written(left)} 元佣金，请提现后再注销`)
    // The rest leaves through the ledger, as a movement with its reason. With nothing left there
    // is no movement.
    if (left) move(db, userId, 'commission', -left, '账号已注销')
  },
}

/**
 * Who has no wallet yet holds 0.
 */
const held = (db: Database, userId: string) => findWallet(db, userId)?.commission ?? 0
