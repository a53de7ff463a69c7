import type { Database } from 'libsql'
import { MessageContentType } from '../../../src/cvk/messages/contentTypes'
import type { GroupRow } from '../../../src/native/im/protocol'
import { text, whole } from '../../base/checks'
import { run } from '../../base/sql'
import { before, operation } from '../arguments'
import { type Act, Refused } from '../act'
import { codes } from '../codes'
import { groupTexts } from '../groupTexts'
import { announce, requireGroup, tellMembers } from '../membership'
import { mergedRecord } from '../mergedRecord'
import { extraOf, isManager, mayName } from '../rights'

type Text = keyof typeof groupTexts
type Flag = 'mute' | 'joinType' | 'privateChat' | 'searchable'

/** What can be changed, by the number of the kind of change. */
const changes: { field: Text | Flag; notice?: MessageContentType }[] = [
  { field: 'name', notice: MessageContentType.ChangeGroupName_Notification },
  // A notice of it has no words, and would stand in the chat as a lone time.
  { field: 'portrait' },
  { field: 'extra' },
  { field: 'mute', notice: MessageContentType.MuteGroup_Notification },
  { field: 'joinType', notice: MessageContentType.ChangeJoinType_Notification },
  { field: 'privateChat', notice: MessageContentType.ChangePrivateChat_Notification },
  { field: 'searchable' },
]

const modify = operation([text, whole, text, before], (act, groupId, type, given, known) => {
  const { db, me, now } = act
  const group = requireGroup(db, groupId)
  const change = changes[type]
  if (!change) throw new Refused(codes.malformed)
  const { field, notice } = change
  const wanted = field === 'extra' && known !== undefined ? mergedRecord(group.extra, known, given) : given
  const value = isText(field) ? groupTexts[field](wanted) : digit(wanted)
  if (!mayModify(db, me, group, field, `${value}`)) throw new Refused(codes.notAllowed)
  if (group[field] === value) return
  const v = act.v()
  const sql = `UPDATE grp SET ${field} = ?, updateDt = ?, v = ? WHERE target = ?`
  run(db, sql, value, now, v, groupId)
  tellMembers(act, groupId, v)
  if (notice) announce(act, groupId, notice, { o: me, n: `${value}` })
})

export const groupInfo = {
  /** `before` is the extra text from which the given one was made. */
  modifyGroupInfo: (act: Act, groupId: string, type: number, given: string, before?: string) =>
    modify(act, groupId, type, given, before),
}

const isText = (field: Text | Flag): field is Text => Object.hasOwn(groupTexts, field)

function digit(value: string) {
  if (!/^\d$/.test(value)) throw new Refused(codes.malformed)
  return Number(value)
}

/**
 * Managers modify everything. The other members name and picture their group when it lets them, and put it into a
 * category; the rest of the extra text is the managers'.
 */
function mayModify(db: Database, me: string, group: GroupRow, field: Text | Flag, value: string) {
  if (isManager(db, group.target, me)) return true
  if (!mayName(db, group, me)) return false
  return field === 'extra' ? differOnlyIn('groupCategory', group.extra, value) : isFace(field)
}

const isFace = (field: string) => field === 'name' || field === 'portrait'

/** Whether two extra texts say the same, but for one field. */
function differOnlyIn(field: string, before: string, after: string) {
  const rest = (extra: string) => {
    const { [field]: _, ...others } = extraOf({ extra })
    return JSON.stringify(Object.entries(others).sort())
  }
  return rest(before) === rest(after)
}
