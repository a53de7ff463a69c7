import type { Database } from 'libsql'
import { getUser } from '../accounts/users'
import { first, run } from '../base/sql'
import { move } from '../wallet/ledger'
import { inviterOf } from './invitations'

/** 1 a VIP's reward for an invitation, 2 from an invitee's gift, 3 from the gift of an invitee's invitee */
type CommissionType = 1 | 2 | 3

export const earningTables = [
  `-- Each of them is a movement of the ledger too.
  CREATE TABLE commission (
    id INTEGER PRIMARY KEY,
    userId TEXT NOT NULL,
    type INTEGER NOT NULL,
    amount INTEGER NOT NULL,
    -- whose gift it was
    fromId TEXT NOT NULL,
    -- the invitee of the user's through whom it came
    viaId TEXT NOT NULL,
    month TEXT NOT NULL,
    time INTEGER NOT NULL
  );
  CREATE INDEX commissionOfUser ON commission (userId, time);
  CREATE INDEX commissionOfMonth ON commission (userId, month, amount);
  CREATE INDEX commissionThrough ON commission (viaId, type, time, amount);
  CREATE TABLE vip (userId TEXT PRIMARY KEY, time INTEGER NOT NULL) WITHOUT ROWID;`,
]

/** What an invitee's gifts must have cost, in cents, before a VIP has the reward: more than all of it together. */
const REWARDED_FROM = 1000
const REWARD = 100

/** 2027-03 */
export const monthOf = (time: number) => new Date(time).toLocaleDateString('sv-SE').slice(0, 7)

/** When this month began. */
export function monthStart() {
  const now = new Date()
  return new Date(now.getFullYear(), now.getMonth()).getTime()
}

export const isVip = (db: Database, userId: string) =>
  !!first(db, 'SELECT 1 FROM vip WHERE userId = ?', userId)

/**
 * A gift of so much gold has been paid: half of its price belongs to whoever invited the sender, a tenth to that
 * person's inviter. Nothing else earns, since whatever else is paid for can come back to who paid it.
 */
export function earnFromGift(db: Database, sender: string, gold: number, time = Date.now()) {
  const inviter = inviterOf(db, sender)
  if (!inviter) return
  const price = gold * 10
  const before = spentOnGifts(db, sender)
  earn(db, inviter, 2, price / 2, sender, sender, time)
  if (isVip(db, inviter) && before < REWARDED_FROM && before + price >= REWARDED_FROM) {
    earn(db, inviter, 1, REWARD, sender, sender, time)
  }
  const above = inviterOf(db, inviter)
  if (above) earn(db, above, 3, price / 10, sender, inviter, time)
}

/** What an invitee's gifts have cost, in cents. */
function spentOnGifts(db: Database, userId: string) {
  const sql = 'SELECT total(amount) * 2 AS spent FROM commission WHERE viaId = ? AND type = 2'
  return first<{ spent: number }>(db, sql, userId)!.spent
}

function earn(
  db: Database,
  userId: string,
  type: CommissionType,
  amount: number,
  fromId: string,
  viaId: string,
  time: number,
) {
  // Nobody could withdraw it.
  if (getUser(db, userId)!.deleted) return
  move(db, userId, 'commission', amount, '佣金', time)
  run(
    db,
    'INSERT INTO commission (userId, type, amount, fromId, viaId, month, time) VALUES (?, ?, ?, ?, ?, ?, ?)',
    userId,
    type,
    amount,
    fromId,
    viaId,
    monthOf(time),
    time,
  )
}
