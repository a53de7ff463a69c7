import { type Conversation, ConversationType, cvk, GroupMemberType } from '@/cvk'
import { groupIdentityCache } from '@/services/GroupIdentityCache'
import { _patchAndSortUserInfos, getUserInfos } from './people'
import type { Member, Person } from './records'

/** A group's members: in the group's own order, or by name. */
export function getGroupMemberUserInfos(
  groupId: string,
  includeSelf = true,
  sortByName = false,
  refresh = false,
): Person[] {
  const ids = cvk.getGroupMemberIds(groupId, refresh)
  const wanted = includeSelf ? ids : ids.filter((id) => id !== cvk.getUserId())
  return sortByName ? getUserInfos(wanted, groupId) : membersInOrder(groupId, wanted)
}

/** These members as their group knows them, in the order given. */
export function membersInOrder(groupId: string, ids: string[]): Person[] {
  const place = new Map(ids.map((id, index) => [id, index]))
  const byPlace = (a: Person, b: Person) => place.get(a.uid)! - place.get(b.uid)!
  return _patchAndSortUserInfos(cvk.getUserInfos(ids, groupId), groupId, byPlace)
}

export function getConversationMemberUsrInfos({ type, target }: Conversation, refresh = false): Person[] {
  if (type === ConversationType.Group) return getGroupMemberUserInfos(target, true, false, refresh)
  if (type === ConversationType.Single) return getUserInfos([...new Set([cvk.getUserId(), target])])
  return []
}

/** The members with the titles that they carry: the owner first, then the managers. */
export async function getGroupMembersWithIdentity(
  groupId: string,
  includeSelf = true,
  sortByName = false,
): Promise<Member[]> {
  const titles = await groupIdentityCache.getGroupIdentities(groupId)
  const { Owner, Manager } = GroupMemberType
  const idsOf = (type: GroupMemberType) =>
    new Set(cvk.getGroupMembersByType(groupId, type).map(({ memberId }) => memberId))
  const owners = idsOf(Owner)
  const managers = idsOf(Manager)
  const members = getGroupMemberUserInfos(groupId, includeSelf, sortByName).map((person): Member => {
    const type = managers.has(person.uid) ? Manager : owners.has(person.uid) ? Owner : 0
    return Object.assign(person, {
      type,
      identityName: roleNames[type] || titles.get(person.uid) || '成员',
      isMyFriend: cvk.isMyFriend(person.uid),
      _category: type ? '群主、管理员' : person._category,
    })
  })
  return members.sort((a, b) => b.type - a.type)
}

/** What a group calls those who run it. */
export const roleNames: Partial<Record<GroupMemberType, string>> = {
  [GroupMemberType.Owner]: '群主',
  [GroupMemberType.Manager]: '管理员',
}
