import { ConversationType } from '../../../src/native/im/protocol'
import { ids, whole } from '../../base/checks'
import { allIds } from '../../base/sql'
import { operation } from '../arguments'
import type { Call } from '../call'
import { memberIds } from '../rights'

/** Friends hear of one another by themselves; these are for everybody else. */
export const online = {
  watchOnlineState: operation([whole, ids], (call, conversationType, targets) => {
    const watched = people(call, conversationType, targets)
    for (const userId of watched) {
      const watchers = call.watchers.get(userId) ?? new Set()
      call.watchers.set(userId, watchers.add(call.me))
    }
    return call.online(call.me, watched)
  }),

  unwatchOnlineState: operation([whole, ids], (call, conversationType, targets) => {
    for (const userId of people(call, conversationType, targets)) {
      const watchers = call.watchers.get(userId)
      watchers?.delete(call.me)
      if (!watchers?.size) call.watchers.delete(userId)
    }
  }),
}

/** A group stands for its members, for whoever is one of them. There is nothing to watch of nobody. */
function people(call: Call, conversationType: number, targets: string[]) {
  if (conversationType !== ConversationType.Group) {
    const sql = 'SELECT id FROM user WHERE id IN (SELECT value FROM json_each(?))'
    return allIds(call.db, sql, JSON.stringify(targets))
  }
  return targets
    .map((groupId) => memberIds(call.db, groupId))
    .filter((members) => members.includes(call.me))
    .flat()
}
