import { logAt } from '@/base/log'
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
  /** they have decided against it, and the user hasn't asked again */
  refused?: boolean
  /** the user was removed, and can't buy a membership */
  closed?: boolean
  membersCount: number
}

/**
 * The IM server does it to the group, and the app server hears of it. Nobody waits for that, or believes that it wasn't
 * done when the app server doesn't answer.
 */
function tell(path: string, group: { gid: string }) {
  _post(path, group).catch((error) => logAt('warn', __AT__, path, group.gid, error))
}

export const groups = {
  getAllGroupCategories: () => _get<GroupCategory[]>('/group/category/list'),
  getGroupDetail: (groupId: string) => _get<GroupDetail>('/group/detail', { groupId }),

  /** The fee is a text of yuan, "0" for a free group; the duration counts days. */
  setGroupPrice: (terms: { gid: string; price: string; duration: number }) =>
    _post('/group/price', terms, 'form'),

  createGroup: (group: { creator: string; gid: string; name: string }) => tell('/group/new', group),
  updateGroupName: (group: { gid: string; name: string }) => tell('/group/editName', group),
  updateGroupAvatar: (group: { gid: string; avatar: string }) => tell('/group/editAvatar', group),
  updateGroupDescriotion: (group: { gid: string; description: string }) =>
    tell('/group/editDescriotion', group),
  updateGroupCategory: (group: { gid: string; categoryId: number }) => tell('/group/editCategory', group),
  disbandGroup: (group: { gid: string }) => tell('/group/del', group),
}
