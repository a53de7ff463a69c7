import type { Database } from 'libsql'
import { Refusal } from './base/answers'
import { isBlocked } from './im/rights'

/**
 * Asked before somebody writes about `owner`, or under what is theirs, also in answer to `others` who have spoken there.
 * Those who have blocked the writer are left in peace; what stands already stays. On what is one's own, one answers
 * everybody: else people could speak ill there and block whom they speak of.
 */
export function requireUnblocked(db: Database, me: string, owner: string, ...others: string[]) {
  if (owner === me) return
  if ([owner, ...others].some((userId) => isBlocked(db, userId, me))) {
    throw new Refusal(403, '由于对方的设置，你不能这样做')
  }
}
