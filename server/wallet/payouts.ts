import type { FastifyRequest } from 'fastify'
import type { Database } from 'libsql'
import type { Withdrawal } from '../../src/api/wallet'
import { text } from '../base/checks'
import { transaction } from '../base/database'
import { input } from '../base/input'
import { all, first, run } from '../base/sql'
import type { Context } from '../context'
import { payOnce } from '../repeats'
import { type Holding, move } from './ledger'

/** How long the money is on its way. */
const JOURNEY = 10_000

const names = { 1: '支付宝', 2: '微信', 3: '银行卡' }

interface Payout {
  userId: string
  channel: Withdrawal['channel']
  /** what the channel knows the user by */
  account: string
  /** in cents */
  amount: number
  /** what of the amount doesn't arrive */
  fee?: number
  /** where the amount comes from, and returns to when it can't arrive */
  holding?: Holding
}

export const payoutTables = [
  `
  -- state: 0 on its way, 1 there, -1 failed and given back
  CREATE TABLE payout (
    id INTEGER PRIMARY KEY,
    userId TEXT NOT NULL,
    channel INTEGER NOT NULL,
    account TEXT NOT NULL,
    amount INTEGER NOT NULL,
    time INTEGER NOT NULL,
    state INTEGER NOT NULL DEFAULT 0,
    remark TEXT NOT NULL DEFAULT ''
  );
  CREATE INDEX payoutOfUser ON payout (userId, time);
  CREATE INDEX payoutOnItsWay ON payout (time) WHERE state = 0`,
  `ALTER TABLE payout ADD COLUMN fee INTEGER NOT NULL DEFAULT 0;
  ALTER TABLE payout ADD COLUMN holding TEXT NOT NULL DEFAULT 'balance'`,
]

/** `payOut` for a request with the pay password. Sent again it pays out again only if the first payout has failed. */
export async function payOutOnce(
  { db, till }: Context,
  request: FastifyRequest,
  payout: Omit<Payout, 'userId'>,
) {
  const userId = request.me
  await till.passwords.check(userId, input(request, { password: text }).password)
  return payOnce(
    db,
    request,
    () => payOut(db, { userId, ...payout }),
    (id) => !first(db, 'SELECT 1 FROM payout WHERE id = ? AND state < 0', id),
  )
}

/** Takes the money off what the user holds and sends it on its way. Answers the payout's id. */
export function payOut(
  db: Database,
  { userId, channel, account, amount, fee = 0, holding = 'balance' }: Payout,
  time = Date.now(),
) {
  return transaction(db, () => {
    move(db, userId, holding, -amount, `提现到${names[channel]}`, time)
    return first<{ id: number }>(
      db,
      `INSERT INTO payout (userId, channel, account, amount, time, fee, holding)
       VALUES (?, ?, ?, ?, ?, ?, ?) RETURNING id`,
      userId,
      channel,
      // Numbers are typed as they are printed, or by an input method, and keyboards put a blank behind an address.
      account.normalize('NFKC').replace(/[\s\p{Cf}]/gu, ''),
      amount,
      time,
      fee,
      holding,
    )!.id
  })
}

/** Ends the payouts whose time has come, also those from before a restart. */
export function settlePayouts(db: Database, now = Date.now()) {
  const due = all<Required<Payout> & { id: number }>(
    db,
    'SELECT * FROM payout WHERE state = 0 AND time <= ?',
    now - JOURNEY,
  )
  for (const { id, userId, channel, account, amount, holding } of due) {
    const remark = problemOf(channel, account)
    transaction(db, () => {
      run(db, 'UPDATE payout SET state = ?, remark = ? WHERE id = ?', remark ? -1 : 1, remark, id)
      if (remark) move(db, userId, holding, amount, '提现失败退回', now)
    })
  }
}

export const isOnItsWay = (db: Database, userId: string) =>
  !!first(db, 'SELECT 1 FROM payout WHERE userId = ? AND state = 0', userId)

/** Alipay's accounts are mobile numbers and mail addresses, a bank's cards have numbers. */
const known: Record<number, RegExp> = { 1: /^1\d{10}$|^[^\s@]+@[^\s@]+\.[^\s@]+$/, 3: /^\d{8,20}$/ }

function problemOf(channel: Payout['channel'], account: string) {
  if (!known[channel] || known[channel].test(account)) return ''
  return `${names[channel]}账号不存在，请核对后重试。金额已退回余额`
}
