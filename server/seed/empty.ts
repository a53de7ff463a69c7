import { createUser } from '../accounts/users'
import type { Context } from '../context'

/** A new account without anybody. */
export function empty({ db }: Context) {
  createUser(db, { phone: '13800000001', displayName: '新来的人' })
}
