import { ref } from 'vue'
import { cvk, lookUps, type UserInfo } from '@/cvk'
import { compareNames, nameKey } from './initials'
import type { Person } from './records'
import { miscState } from './state'

/** Grows as the phone learns of people, and of groups. */
const learnt = ref(0)
export const hasLearnt = () => void learnt.value++

/** Whatever is being worked out or drawn is so anew when the phone knows more. */
export const followPeople = () => void learnt.value
lookUps.naming = followPeople

/** The user's online state as text; empty when none is known, and of a closed account. */
export function getUserOnlineState(userId: string) {
  followPeople()
  const state = miscState.userOnlineStateMap.get(userId)
  return state && !cvk.getUserInfo(userId).deleted ? state.desc() : ''
}

/** Fills in what is shown of a user. Index letters are for lists: the tables behind them take time at the start. */
function decoratePerson(user: UserInfo, groupId = ''): Person {
  followPeople()
  const name = groupId ? cvk.getGroupMemberDisplayNameEx(user) : cvk.getUserDisplayNameEx(user)
  return Object.assign(user, { _displayName: name, _category: '' })
}

/** Decorates the records and puts them in order: by name, unless told otherwise. */
export function _patchAndSortUserInfos(
  users: UserInfo[],
  groupId = '',
  compare?: (a: Person, b: Person) => number,
): Person[] {
  const people = users.map((user) => {
    const person = decoratePerson(user, groupId)
    const key = nameKey(person._displayName)
    return { person: Object.assign(person, { _category: key.initial }), key }
  })
  people.sort((a, b) => (compare ? compare(a.person, b.person) : compareNames(a.key, b.key)))
  return people.map(({ person }) => person)
}

export function getUserInfos(userIds: string[], groupId = '') {
  return _patchAndSortUserInfos(cvk.getUserInfos(userIds, groupId), groupId)
}

export function userById(userId: string, groupId = '') {
  return decoratePerson(cvk.getUserInfo(userId, false, groupId), groupId)
}
