import { gender, userTexts } from '../../accounts/fields'
import { bareNumber, isNumber, plainSigns, updateUser } from '../../accounts/users'
import { ids, text, whole } from '../../base/checks'
import { allIds } from '../../base/sql'
import { operation } from '../arguments'
import { Refused, type Act } from '../act'
import { codes } from '../codes'
import { userRows, whoKnows } from '../peopleRows'

const PAGE = 20

/** By the number of the kind of change. A phone number changes only with a code sent to it. */
const fields: (keyof typeof userTexts | 'gender' | undefined)[] = [
  'displayName',
  'portrait',
  'gender',
  undefined,
  'email',
  'address',
  'company',
  'social',
  'extra',
]

export const users = {
  /** Tells the asking user who these people are. */
  getUserInfos: operation([ids], (act, userIds) => {
    act.tell([act.me], { users: userRows(act.db, act.me, userIds) })
  }),

  /** Finds people by their whole phone number, by their public number and by name, and answers their ids. */
  searchUser: operation([text, whole, whole], (act, keyword, _type, page) => {
    const { db, me } = act
    const wanted = keyword.trim()
    if (!wanted) return []
    const number = bareNumber(wanted)
    if (isNumber(number) && !act.lookUps.takeEach(me, [number])) throw new Refused(codes.refused)
    const found = allIds(
      db,
      `SELECT id FROM user
       WHERE deleted = 0 AND (phone = ?2 OR veyraId = ?4 OR instr(lower(displayName), lower(?1)))
       ORDER BY phone IS ?2 OR veyraId = ?4 DESC, displayName = ?1 DESC, displayName, id LIMIT ${PAGE} OFFSET ?3`,
      wanted,
      number,
      Math.max(0, page) * PAGE,
      plainSigns(wanted),
    )
    act.tell([me], { users: userRows(db, me, found) })
    return found
  }),

  modifyMyInfo: operation([whole, text], (act, type, value) => {
    const field = fields[type]
    if (!field) throw new Refused(codes.notAllowed)
    const checked = field === 'gender' ? gender(value) : userTexts[field](value)
    updateUser(act.db, act.me, { [field]: checked })
    userChanged(act)
  }),
}

/** Numbers the change of the acting user's record and tells everybody who knows the user. */
export function userChanged(act: Act) {
  const { db, me } = act
  updateUser(db, me, { v: act.v() })
  act.tell([me], { users: userRows(db, me, [me]) })
  act.tell(whoKnows(db, me), { users: userRows(db, '', [me]) })
}
