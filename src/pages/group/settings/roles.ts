import { type GroupMember, GroupMemberType } from '@/cvk'
import type { Person } from '@/store'

const { Manager, Owner } = GroupMemberType

/** What a list of members is for, by the id under which it is opened; a number is one of the group's identities. */
export type RoleList = 'transfer' | 'setAdmin' | 'admin' | 'member' | number

/** The owner's choice of a new manager has the id of the managers, and a name of its own. */
export function roleListOf(roleId: string, roleName: string): RoleList {
  if (roleId === 'admin' && roleName === '设置管理员') return 'setAdmin'
  return roleId === 'transfer' || roleId === 'admin' || roleId === 'member' ? roleId : Number(roleId)
}

/** Who is in the group in which way. */
export interface Standing {
  me: string
  types: Map<string, GroupMember['type']>
  /** member id → identity id */
  carried: Map<string, number>
}

const runs = ({ types }: Standing, uid: string) => types.get(uid) === Manager || types.get(uid) === Owner

export function belongs(list: RoleList, uid: string, standing: Standing): boolean {
  if (list === 'transfer') return uid !== standing.me
  if (list === 'setAdmin') return !runs(standing, uid)
  if (list === 'admin') return runs(standing, uid)
  if (list === 'member') return !runs(standing, uid) && !standing.carried.has(uid)
  return standing.carried.get(uid) === list
}

/** Who can be given an identity: neither those who run the group nor holders of another one. */
export function canCarry(identity: number, uid: string, standing: Standing) {
  return !runs(standing, uid) && (standing.carried.get(uid) ?? identity) === identity
}

/** By name or id. */
export function filterMembers(members: Person[], query: string) {
  const sought = query.trim().toLowerCase()
  if (!sought) return members
  return members.filter(
    ({ _displayName, uid }) =>
      _displayName.toLowerCase().includes(sought) || uid.toLowerCase().includes(sought),
  )
}
