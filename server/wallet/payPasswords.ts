import type { Database } from 'libsql'
import { hashPassword, PasswordTries } from '../accounts/passwords'
import { Refusal } from '../base/answers'
import { run } from '../base/sql'
import { findWallet, openWallet } from './ledger'

/** The six digits without which nothing leaves a balance. */
export interface PayPasswords {
  /** Throws unless it is the user's. It takes a while: ask before a transaction begins. */
  check(userId: string, password: string): Promise<void>
  set(userId: string, password: string): Promise<void>
}

export function createPayPasswords(db: Database): PayPasswords {
  const tries = new PasswordTries(
    5,
    (minutes) => `支付密码错误次数过多，请 ${minutes} 分钟后再试，或重新设置支付密码`,
  )
  return {
    async check(userId, password) {
      const stored = findWallet(db, userId)?.passwordHash
      if (!stored) throw new Refusal(403, '请先设置支付密码')
      if (!(await tries.check(userId, password, stored))) throw new Refusal(403, '支付密码错误，请重试')
    },

    async set(userId, password) {
      const hash = await hashPassword(password)
      openWallet(db, userId)
      run(db, 'UPDATE wallet SET passwordHash = ? WHERE userId = ?', hash, userId)
      tries.forget(userId)
    },
  }
}
