import { AppError } from '@/base/errors'
import { answerOf, cvk, type GroupInfo, ModifyGroupInfoType, NullGroupInfo } from '@/cvk'

/** What a group says of itself beside its name. Other fields are kept as they are. */
export interface GroupExtra {
  groupAnnouncement?: string
  groupDescription?: string
  /** the category's name */
  groupCategory?: string
  /** Only exactly false lets every member name the group. */
  limitChangeName?: boolean
}

/** Empty for a group whose record can't be read. */
export function groupExtraOf({ extra }: Pick<GroupInfo, 'extra'>): GroupExtra {
  try {
    const record = JSON.parse(extra || '{}')
    return typeof record === 'object' && !Array.isArray(record) ? (record ?? {}) : {}
  } catch {
    return {}
  }
}

/** The last write to each group. */
const writes = new Map<string, Promise<void>>()

/**
 * Sets one field of a group's record, for all pages. Writes to a group go one after the other, each with the record
 * as it is by then: nobody's announcement is lost to somebody else's category.
 */
export function writeGroupExtra<Field extends keyof GroupExtra>(
  groupId: string,
  field: Field,
  value: GroupExtra[Field],
): Promise<void> {
  const write = (writes.get(groupId) ?? Promise.resolve())
    .catch(() => {})
    .then(() => {
      const group = cvk.getGroupInfo(groupId)
      if (group instanceof NullGroupInfo) throw new AppError(404, '该群不存在或已解散')
      const extra = JSON.stringify({ ...groupExtraOf(group), [field]: value })
      const { Modify_Group_Extra } = ModifyGroupInfoType
      return answerOf((done, failed) =>
        cvk.modifyGroupInfo(groupId, Modify_Group_Extra, extra, [0], null, done, failed),
      )
    })
  writes.set(groupId, write)
  return write
}
