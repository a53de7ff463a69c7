import type { Database } from 'libsql'
import type { Author } from '../../src/api'
import { getUser } from './users'

/** Who wrote something, for everybody to see. What a closed account wrote leads to nobody. */
export function authorOf(db: Database, userId: string): Author {
  const user = getUser(db, userId)
  if (!user) return { userId: '', displayName: '匿名用户', avatar: '' }
  return { userId: user.deleted ? '' : user.id, displayName: user.displayName, avatar: user.portrait }
}
