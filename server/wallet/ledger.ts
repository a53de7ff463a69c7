/*
 * Holds the tables for wallets and their entries, and moves money and gold between the two. `move`
 * opens the wallet if need be, changes one holding and writes the matching entry in a single
 * transaction, so the sum of the entries stays equal to what the wallet holds. Any other write to
 * a holding would break that.
 */
import type { Database } from 'libsql'
import { Refusal } from '../base/answers'
import { transaction } from '../base/database'
import { first, run } from '../base/sql'

/** What a wallet holds: cents, gold coins, and the cents that invitations have earned. */
export type Holding = 'balance' | 'gold' | 'commission'

export interface WalletRow {
  balance: number
  gold: number
  commission: number
  passwordHash: string
  openId: string
  alipayAccount: string
  realname: string
}

export const ledgerTables = `
  CREATE TABLE wallet (
    userId TEXT PRIMARY KEY,
    balance INTEGER NOT NULL DEFAULT 0 CHECK (balance >= 0),
    gold INTEGER NOT NULL DEFAULT 0 CHECK (gold >= 0),
    passwordHash TEXT NOT NULL DEFAULT '',
    openId TEXT NOT NULL DEFAULT '',
    alipayAccount TEXT NOT NULL DEFAULT '',
    realname TEXT NOT NULL DEFAULT ''
  );
  -- Each movement of money or gold. What a wallet holds is the sum of its entries.
  CREATE TABLE entry (
    id INTEGER PRIMARY KEY,
    userId TEXT NOT NULL,
    holding TEXT NOT NULL,
    amount INTEGER NOT NULL,
    description TEXT NOT NULL,
    time INTEGER NOT NULL
  );
  CREATE INDEX entryOfUser ON entry (userId, holding, time)`

export const commissionColumn =
  'ALTER TABLE wallet ADD COLUMN commission INTEGER NOT NULL DEFAULT 0 CHECK (commission >= 0)'

const shortages = { balance: '余额不足', gold: '金币不足，请先充值', commission: '可提现佣金不足' }

/** What a record's time says: "2027-01-01 09:30:00". */
export const timeText = `strftime('%Y-%m-%d %H:%M:%S', time / 1000, 'unixepoch', 'localtime')`

/** Undefined for a user who has never opened one. */
export const findWallet = (db: Database, userId: string) =>
  first<WalletRow>(db, 'SELECT * FROM wallet WHERE userId = ?', userId)

/**
 * Leaves a wallet that exists as it is, so it can be called before each write.
 */
export function openWallet(db: Database, userId: string) {
  run(db, 'INSERT INTO wallet (userId) VALUES (?) ON CONFLICT DO NOTHING', userId)
}

/** The one way in which money and gold move: in with an amount above 0, out with one below. */
export function move(
  db: Database,
  userId: string,
  holding: Holding,
  amount: number,
  description: string,
  time = Date.now(),
) {
  // A refusal undoes the opening of the wallet too.
  transaction(db, () => {
    openWallet(db, userId)
    // The condition and the change are one statement: 500 cents less 700 would be -200, so no row
    // matches and nothing is returned. The wallet surely exists here, so no row means a shortage.
    // A column name can't be bound as a parameter, which is why `holding` is written into the
    // text.
    const moved = first(
      db,
      `UPDATE wallet SET ${holding} = ${holding} + ?1 WHERE userId = ?2 AND ${holding} + ?1 >= 0 RETURNING 1`,
      amount,
      userId,
    )
    if (!moved) throw new Refusal(402, shortages[holding])
    run(
      db,
      'INSERT INTO entry (userId, holding, amount, description, time) VALUES (?, ?, ?, ?, ?)',
      userId,
      holding,
      amount,
      description,
      time,
    )
  })
}
