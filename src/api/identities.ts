import { AppError } from '@/base/errors'
import { _get, _post } from './core'
import { once } from './once'
import { unlessGone } from './unlessGone'

/** What somebody is called in a group. */
export interface GroupIdentity {
  memberId: string
  identityId: number | string
  identityName: string
}

/** A title that a group gives to members. */
export interface IdentityKind {
  id: number
  /** its name */
  identity: string
}

/** Members and the identity that is given to them, or taken from them. */
interface Holders {
  groupId: string
  identity: number
  memberIds: string[]
}

function someOf(holders: Holders) {
  if (!holders.memberIds.length) throw new AppError(0, 'memberIds参数无效，必须是非空数组')
  return holders
}

export const identities = {
  /** The titles that members carry in a group */
  async getGroupIdentitys(groupId: string): Promise<GroupIdentity[]> {
    return (await _get<GroupIdentity[]>('/group/member/identity', { groupId })).data ?? []
  },

  getIdentityKinds: async (groupId: string): Promise<IdentityKind[]> =>
    (await _get<IdentityKind[]>(`/group/identity/${encodeURIComponent(groupId)}`)).data ?? [],

  createIdentity: once((kind: { groupId: string; identity: string }) =>
    _post('/group/identity', { ...kind, override: false }),
  ),
  renameIdentity: (fields: { id: number; groupId: string; identity: string }) =>
    _post('/group/identity/update', fields),
  deleteIdentity: (id: number) => unlessGone(_post(`/group/identity/delete/${id}`)),

  /** In place of what the members were called before. */
  giveIdentity: async (holders: Holders) =>
    _post('/group/member/identity/add', { ...someOf(holders), override: true }),
  takeIdentity: async (holders: Holders) => _post('/group/member/identity/del', someOf(holders)),
}
