import { AppError } from '@/base/errors'
import { _get, _post, type Envelope, type Page } from './core'
import type { GroupDetail } from './groups'
import { once } from './once'

export interface FoundGroup extends GroupDetail {
  joined: boolean
  /** the name of its place */
  location: string
  /** in kilometres; missing when one of the two places isn't known */
  distance?: number
}

/** What isn't said narrows nothing. */
export interface GroupSearch {
  pageNo: number
  pageSize: number
  keyword?: string
  /** 1: those that the user is in; 0: the others */
  joined?: 0 | 1
  /** whether the user owns them */
  isCreator?: boolean
  categoryId?: number | ''
  /** 1 the whole city, 2 so far around, 3 a district */
  scope?: number
  filterOptionId?: number | ''
  districtCode?: string
  /** 0 smart, 1 the liveliest, 2 the nearest, 3 the newest first */
  sortType?: number | ''
  minAge?: number | ''
  maxAge?: number | ''
  /** 0 free, 1 by approval, 2 for a fee */
  joinType?: number | ''
  /** with commas between them */
  tags?: string
  /** longitude and latitude with a comma between them */
  location?: string
}

interface PickupGroup {
  name: string
  creator: string
  avatar: string
  description: string
  categoryId: number | null
  longitude: number | null
  latitude: number | null
  location: string
  minAge: number | null
  maxAge: number | null
  tags: string
  searchable: 1 | '1' | '0'
  joinType: 0
}

const create = once((group: PickupGroup) => _post('/group/create/pickup', group))

export const square = {
  searchGroups: (query: GroupSearch): Promise<Envelope<Page<FoundGroup>>> => _get('/group/search', query),

  fetchNearbyGroup: (query: { longitude: number; latitude: number; distance: number }) =>
    _get<FoundGroup[]>('/group/near', query),

  /** Makes a group that the square shows. */
  async createPickupGroup(group: PickupGroup) {
    if (!group.name || !group.creator) throw new AppError(0, 'name and creator are required')
    return create(group)
  },
}
