import Database from 'libsql'
import { EndCode, type MessageRow, type Rows } from '../../src/native/im/protocol'
import { accountTables } from '../accounts'
import { createUser } from '../accounts/users'
import { updateTables } from '../base/tables'
import { createImServer, imTables } from '.'
import { stateFrames } from './state'

/** No change has a greater number. */
const LAST = Number.MAX_SAFE_INTEGER

/**
 * An IM server in memory, for people whose ids, names and tokens are the words given. On another phone, the platform
 * stands behind the token: "an 1".
 */
export function testServer(...people: string[]) {
  const db = new Database(':memory:')
  updateTables(db, [...accountTables, ...imTables])
  for (const id of people) createUser(db, { id, displayName: id })
  const im = createImServer(db, {
    signOut() {},
    imTokenEnd: () => EndCode.UnknownToken,
    byImToken(token) {
      const [userId = '', platform = 2] = token.split(' ')
      return people.includes(userId) ? { userId, platform: Number(platform) } : undefined
    },
  })
  return {
    db,
    im,
    /** what somebody's phone gets when it connects */
    state: (userId: string): Rows & { messages: MessageRow[] } =>
      JSON.parse(stateFrames(db, userId, undefined, LAST, '', Infinity).next().value),
  }
}
