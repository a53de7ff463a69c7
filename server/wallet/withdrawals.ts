import type { FastifyRequest } from 'fastify'
import type { Database } from 'libsql'
import type { BankCard, Withdrawal } from '../../src/api/wallet'
import { cardTerms, withdrawalFee } from '../../src/base/withdrawalFee'
import { ok, Refusal } from '../base/answers'
import { type Check, text, upTo, whole } from '../base/checks'
import { every } from '../base/failures'
import { input } from '../base/input'
import { page, paging } from '../base/paging'
import { all, first, run } from '../base/sql'
import type { Context, Feature } from '../context'
import { findWallet, openWallet, timeText } from './ledger'
import { inYuan, money } from './money'
import { payoutTables, payOutOnce, settlePayouts } from './payouts'

/** What a withdrawal to Alipay or WeChat may be, in cents. */
const LEAST = 10
const MOST = 20_000

/** Withdrawing from the balance, and the accounts and cards that the money goes to. */
export const withdrawals: Feature = {
  name: 'withdrawals',
  tables: [
    payoutTables[0]!,
    `CREATE TABLE bankCard (
       id INTEGER PRIMARY KEY,
       userId TEXT NOT NULL,
       cardNo TEXT NOT NULL,
       bankName TEXT NOT NULL,
       realName TEXT NOT NULL,
       UNIQUE (userId, cardNo)
     )`,
    ...payoutTables.slice(1),
  ],

  serve(app, ctx) {
    const { db } = ctx
    every(1000, app, 'settling payouts', () => settlePayouts(db))

    app.post('/wallet/withdraw', (request) => {
      const { channel, amount } = input(request, { channel: text, amount: money })
      if (amount < LEAST || amount > MOST) throw new Refusal(400, '提现金额需要在0.1和200之间')
      const { alipayAccount, openId } = findWallet(db, request.me) ?? {}
      if (channel === '1') {
        if (!alipayAccount) throw new Refusal(400, '请先在右上角进行账号设置')
        return payOutOnce(ctx, request, { channel: 1, account: alipayAccount, amount })
      }
      if (channel !== '2') throw new Refusal(400, '请选择提现方式')
      if (!openId) throw new Refusal(400, '请先绑定微信')
      return payOutOnce(ctx, request, { channel: 2, account: openId, amount })
    })

    app.get('/withdraw/list', (request) => {
      const asked = input(request, paging)
      const records = page<Withdrawal>(
        db,
        asked,
        `SELECT id, channel, channel AS payType, printf('%.2f', amount / 100.0) AS amount,
           ${timeText} AS createTime, state, remark
         FROM payout WHERE userId = ? AND holding = 'balance' ORDER BY time DESC, id DESC`,
        request.me,
      )
      return ok({ ...records, hasMore: asked.pageNo * asked.pageSize < records.total })
    })

    app.post('/wallet/bind/alipay', (request) => {
      const { alipayAccount, realname } = input(request, {
        alipayAccount: filled('请输入支付宝账号'),
        realname: filled('请输入真实姓名'),
      })
      openWallet(db, request.me)
      const sql = 'UPDATE wallet SET alipayAccount = ?, realname = ? WHERE userId = ?'
      run(db, sql, alipayAccount, realname, request.me)
      return ok()
    })

    app.post('/wallet/bindWx', (request) => {
      const { openId } = input(request, { openId: filled('没有收到微信账号') })
      openWallet(db, request.me)
      run(db, 'UPDATE wallet SET openId = ? WHERE userId = ?', openId, request.me)
      return ok()
    })

    app.get('/user/bankcard/list', ({ me }) =>
      ok(all<BankCard>(db, 'SELECT id, bankName, cardNo FROM bankCard WHERE userId = ? ORDER BY id', me)),
    )

    app.post('/user/bankcard/add', (request) => {
      const { cardNo, bankName, realName } = input(request, {
        cardNo: text,
        bankName: filled('请输入所属银行'),
        realName: filled('请输入持卡人姓名'),
      })
      if (!/^\d{8,20}$/.test(cardNo)) throw new Refusal(400, '银行卡号有误，请核对')
      addCard(db, request.me, { cardNo, bankName, realName })
      return ok()
    })
  },
}

/** Adding a card again brings its bank and holder up to date. */
export function addCard(db: Database, userId: string, card: Omit<BankCard, 'id'> & { realName: string }) {
  run(
    db,
    `INSERT INTO bankCard (userId, cardNo, bankName, realName) VALUES (?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET bankName = excluded.bankName, realName = excluded.realName`,
    userId,
    card.cardNo,
    card.bankName,
    card.realName,
  )
}

/** The fee comes out of the amount: the card receives the rest. */
export function withdrawToCard(ctx: Context, request: FastifyRequest) {
  const { amount, bankCardId } = input(request, { amount: money, bankCardId: whole })
  const sql = 'SELECT cardNo FROM bankCard WHERE id = ? AND userId = ?'
  const card = first<BankCard>(ctx.db, sql, bankCardId, request.me)
  if (!card) throw new Refusal(400, '请选择银行卡')
  const fee = Math.round(withdrawalFee(inYuan(amount), cardTerms) * 100)
  return payOutOnce(ctx, request, { channel: 3, account: card.cardNo, amount, fee })
}

/** What a form can't be without. */
const filled =
  (problem: string): Check<string> =>
  (value) => {
    const given = upTo(100)(value)
    if (!given.trim()) throw new Refusal(400, problem)
    return given
  }
