import { AppError } from '@/base/errors'
import { legibly } from '@/base/legible'
import { recordIn } from '@/base/recordIn'
import { answerOf, cvk, type GroupInfo, type GroupMember, ModifyGroupInfoType, NullGroupInfo } from '@/cvk'

/** What a group says of itself beside its name. Other fields are kept as they are. */
export interface GroupExtra {
  groupAnnouncement?: string
  groupDescription?: string
  /** the category's name */
  groupCategory?: string
  /** Only exactly false lets every member name the group. */
  limitChangeName?: boolean
}

/** What a member keeps about a group; the others see the title alone. Other fields are kept as they are. */
export interface GroupMemberExtra {
  groupRemark?: string
  groupNickname?: string
  groupShowRole?: boolean
  groupShowNickname?: boolean
  /** what the member was called when the record was written */
  groupRole?: string
}

export const groupExtraOf = ({ extra }: Pick<GroupInfo, 'extra'>): GroupExtra => recordIn(extra, legibly)
export const memberExtraOf = (member: Pick<GroupMember, 'extra'> | null): GroupMemberExtra =>
  recordIn(member?.extra)

/** The last write to each group. */
const writes = new Map<string, Promise<void>>()

/**
 * Writes to a group go one after the other, each with the record as it is by then: nobody's announcement is lost to
 * somebody else's category.
 */
function inTurn(groupId: string, write: () => Promise<void>) {
  const before = writes.get(groupId) ?? Promise.resolve()
  const mine = before.catch(() => {}).then(write)
  writes.set(groupId, mine)
  return mine
}

/** Sets one field of a group's record, for all pages. */
export function writeGroupExtra<Field extends keyof GroupExtra>(
  groupId: string,
  field: Field,
  value: GroupExtra[Field],
): Promise<void> {
  return inTurn(groupId, () => {
    const group = cvk.getGroupInfo(groupId)
    if (group instanceof NullGroupInfo) throw gone()
    const extra = JSON.stringify({ ...groupExtraOf(group), [field]: value })
    const { Modify_Group_Extra } = ModifyGroupInfoType
    return answerOf((done, failed) =>
      cvk.modifyGroupInfo(groupId, Modify_Group_Extra, extra, [0], null, done, failed),
    )
  })
}

/** Changes what the user keeps about a group. */
export function writeMemberExtra(groupId: string, changes: GroupMemberExtra): Promise<void> {
  return inTurn(groupId, () => {
    const me = cvk.getUserId()
    const member = cvk.getGroupMember(groupId, me)
    if (!member) throw gone()
    const extra = JSON.stringify({ ...memberExtraOf(member), ...changes })
    return answerOf((done, failed) => cvk.modifyGroupMemberExtra(groupId, me, extra, [0], null, done, failed))
  })
}

const gone = () => new AppError(404, '该群不存在或已解散')
