import { cvk, type UserInfo } from '@/cvk'
import { compareNames, nameKey } from './initials'
import type { Person } from './records'
import { miscState } from './state'

/** The user's online state as text; empty when none is known. */
export function getUserOnlineState(userId: string) {
  return miscState.userOnlineStateMap.get(userId)?.desc() ?? ''
}

/** Fills in what lists show of a user. */
function decoratePerson(user: UserInfo, groupId = ''): Person {
  const name = groupId ? cvk.getGroupMemberDisplayNameEx(user) : cvk.getUserDisplayNameEx(user)
  return Object.assign(user, {
    _displayName: name,
    _category: nameKey(name).initial,
    _userOnlineStatusDesc: getUserOnlineState(user.uid),
  })
}

/** Decorates the records and puts them in order: by name, unless told otherwise. */
export function _patchAndSortUserInfos(
  users: UserInfo[],
  groupId = '',
  compare?: (a: Person, b: Person) => number,
): Person[] {
  const people = users.map((user) => decoratePerson(user, groupId))
  if (compare) return people.sort(compare)
  return people
    .map((person) => ({ person, key: nameKey(person._displayName) }))
    .sort((a, b) => compareNames(a.key, b.key))
    .map(({ person }) => person)
}

export function getUserInfos(userIds: string[], groupId = '') {
  return _patchAndSortUserInfos(cvk.getUserInfos(userIds, groupId), groupId)
}

export function userById(userId: string, groupId = '') {
  return decoratePerson(cvk.getUserInfo(userId, false, groupId), groupId)
}
