import type { FastifyRequest } from 'fastify'
import type { Database } from 'libsql'
import { hashPassword, isPassword } from '../accounts/passwords'
import { Refusal } from '../base/answers'
import { run } from '../base/sql'
import { Tries } from '../base/tries'
import { once } from '../repeats'
import { findWallet, openWallet } from './ledger'

/** The six digits without which nothing leaves a balance. */
export interface PayPasswords {
  /** Throws unless it is the user's. It takes a while: ask before a transaction begins. */
  check(userId: string, password: string): Promise<void>
  /** Takes as long. `prove` is asked before one takes the place of another, and throws unless that may be. */
  set(request: FastifyRequest, password: string, prove: () => void): Promise<void>
}

export function createPayPasswords(db: Database): PayPasswords {
  const tries = new Tries(
    5,
    (minutes) => `支付密码错误次数过多，请 ${minutes} 分钟后再试，或重新设置支付密码`,
  )
  return {
    async check(userId, password) {
      const stored = findWallet(db, userId)?.passwordHash
      if (!stored) throw new Refusal(403, '请先设置支付密码')
      const isRight = await tries.try(userId, () => isPassword(password, stored))
      if (!isRight) throw new Refusal(403, '支付密码错误，请重试')
    },

    async set(request, password, prove) {
      const userId = request.me
      const hash = await hashPassword(password)
      once(db, request, () => {
        if (findWallet(db, userId)?.passwordHash) prove()
        openWallet(db, userId)
        run(db, 'UPDATE wallet SET passwordHash = ? WHERE userId = ?', hash, userId)
        tries.forget(userId)
      })
    },
  }
}
