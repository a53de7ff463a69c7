import type { Database } from 'libsql'
import { MessageContentType } from '../../src/cvk/messages/contentTypes'
import type { GroupRow } from '../../src/native/im/protocol'
import { text, whole } from '../base/checks'
import { operation } from './arguments'
import { Refused } from './call'
import { codes } from './codes'
import { announce, requireGroup, tellMembers } from './membership'
import { isManager, memberType } from './rights'
import { run } from '../base/sql'

type Field = 'name' | 'portrait' | 'extra' | 'mute' | 'joinType' | 'privateChat' | 'searchable'

/** What can be changed, by the number of the kind of change. */
const changes: { field: Field; notice?: MessageContentType; isFlag?: true }[] = [
  { field: 'name', notice: MessageContentType.ChangeGroupName_Notification },
  { field: 'portrait', notice: MessageContentType.ChangeGroupPortrait_Notification },
  { field: 'extra' },
  { field: 'mute', notice: MessageContentType.MuteGroup_Notification, isFlag: true },
  { field: 'joinType', notice: MessageContentType.ChangeJoinType_Notification, isFlag: true },
  { field: 'privateChat', notice: MessageContentType.ChangePrivateChat_Notification, isFlag: true },
  { field: 'searchable', isFlag: true },
]

export const groupInfo = {
  modifyGroupInfo: operation([text, whole, text], (call, groupId, type, value) => {
    const { db, me, now } = call
    const group = requireGroup(db, groupId)
    const change = changes[type]
    if (!change || (change.isFlag && !/^\d$/.test(value))) throw new Refused(codes.malformed)
    const { field, notice, isFlag } = change
    if (!mayModify(db, me, group, field, value)) throw new Refused(codes.notAllowed)
    if (String(group[field]) === value) return
    const v = call.v()
    const sql = `UPDATE grp SET ${field} = ?, updateDt = ?, v = ? WHERE target = ?`
    run(db, sql, isFlag ? Number(value) : value, now, v, groupId)
    tellMembers(call, groupId, v)
    if (notice) announce(call, groupId, notice, { o: me, n: value })
  }),
}

/**
 * Managers modify everything. The other members name and picture their group when its extra text says so; of
 * the extra text itself they leave announcement and description to the managers.
 */
function mayModify(db: Database, me: string, group: GroupRow, field: Field, value: string) {
  if (isManager(db, group.target, me)) return true
  const extra = parsed(group.extra)
  if (extra.limitChangeName !== false || memberType(db, group.target, me) === undefined) return false
  if (field !== 'extra') return field === 'name' || field === 'portrait'
  const next = parsed(value)
  return ['groupAnnouncement', 'groupDescription'].every((key) => next[key] === extra[key])
}

function parsed(extra: string): Record<string, unknown> {
  try {
    return Object(JSON.parse(extra))
  } catch {
    return {}
  }
}
