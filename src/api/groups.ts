import { _get, _post } from './core'

/** What a group is about, or an activity. */
export interface GroupCategory {
  id: number
  name: string
}

/** What everybody may know of a group. */
export interface GroupDetail {
  gid: string
  name: string
  avatar: string
  categoryName: string
  /** the present owner */
  creator: string
  /** may hold pictures, see `GroupText` */
  description: string
  /** what joining costs in yuan; 0 for nothing */
  price: number
  /** for how many days one has paid; 0 for good */
  duration: number
  /** 1: who wants to join asks, and those who run it decide */
  audit: number
  /** the user has asked, and nobody has decided yet */
  asked?: boolean
  /** the user was removed, and can't buy a membership */
  closed?: boolean
  membersCount: number
}

export const groups = {
  /** Tells the app server of a group that the IM server has just made. */
  createGroup: (group: { creator: string; gid: string; name: string }) => _post('/group/new', group),

  getAllGroupCategories: () => _get<GroupCategory[]>('/group/category/list'),
  getGroupDetail: (groupId: string) => _get<GroupDetail>('/group/detail', { groupId }),

  /** The fee is a text of yuan, "0" for a free group; the duration counts days. */
  setGroupPrice: (terms: { gid: string; price: string; duration: number }) =>
    _post('/group/price', terms, 'form'),

  // The IM client has written these into the group's record, or is about to: the app server hears of it.
  updateGroupName: (group: { gid: string; name: string }) => _post('/group/editName', group),
  updateGroupAvatar: (group: { gid: string; avatar: string }) => _post('/group/editAvatar', group),
  updateGroupDescriotion: (group: { gid: string; description: string }) =>
    _post('/group/editDescriotion', group),
  updateGroupCategory: (group: { gid: string; categoryId: number }) => _post('/group/editCategory', group),
  disbandGroup: (group: { gid: string }) => _post('/group/del', group),
}
