import { ConversationType } from '../../../src/native/im/protocol'
import { ids, whole } from '../../base/checks'
import { allIds } from '../../base/sql'
import { operation } from '../arguments'
import type { Act } from '../act'
import { memberIds } from '../rights'

/** Friends hear of one another by themselves; these are for everybody else. */
export const online = {
  watchOnlineState: operation([whole, ids], (act, conversationType, targets) => {
    const watched = people(act, conversationType, targets)
    for (const userId of watched) act.watched.add(userId)
    return act.online(act.me, watched)
  }),

  unwatchOnlineState: operation([whole, ids], (act, conversationType, targets) => {
    for (const userId of people(act, conversationType, targets)) act.watched.delete(userId)
  }),
}

/** A group stands for its members, for whoever is one of them. There is nothing to watch of nobody. */
function people(act: Act, conversationType: number, targets: string[]) {
  if (conversationType !== ConversationType.Group) {
    const sql = 'SELECT id FROM user WHERE id IN (SELECT value FROM json_each(?))'
    return allIds(act.db, sql, JSON.stringify(targets))
  }
  return targets
    .map((groupId) => memberIds(act.db, groupId))
    .filter((members) => members.includes(act.me))
    .flat()
}
