import type { Database } from 'libsql'
import { Refusal } from '../base/answers'
import { run } from '../base/sql'
import { findWallet } from './ledger'
import { written } from './money'
import { isOnItsWay } from './payouts'

/** Keeps an account open as long as it has money; else forgets all that money could be paid from or to. */
export function closeWallet(db: Database, userId: string) {
  const { balance = 0 } = findWallet(db, userId) ?? {}
  if (balance) throw new Refusal(409, `钱包里还有 ${written(balance)} 元，请提现后再注销`)
  if (isOnItsWay(db, userId)) throw new Refusal(409, '有一笔提现正在处理，请到账后再注销')
  run(db, 'DELETE FROM bankCard WHERE userId = ?', userId)
  // Nobody would get what is paid for now.
  run(db, 'DELETE FROM purchase WHERE userId = ? AND paidAt = 0', userId)
  run(
    db,
    `UPDATE wallet SET passwordHash = '', openId = '', alipayAccount = '', realname = '' WHERE userId = ?`,
    userId,
  )
}
