import { _get, _post } from './core'

export interface GroupIdentity {
  memberId: string
  identityId: number | string
  identityName: string
}

export const groups = {
  /** Tells the app server of a group that the IM server has just made. */
  createGroup: (group: { creator: string; gid: string; name: string }) => _post('/group/new', group),

  /** The titles that members carry in a group */
  async getGroupIdentitys(groupId: string): Promise<GroupIdentity[]> {
    return (await _get<GroupIdentity[]>('/group/member/identity', { groupId })).data ?? []
  },
}
