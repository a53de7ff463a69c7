import type { GroupSearch } from '@/api'
import { anyPlace, type SearchPlace } from '@/components/groups/searchPlace'

export const sorts = ['智能排序', '热门优先', '附近优先', '最新优先'].map((text, value) => ({ text, value }))
export const joinTypes = ['自由加入', '审核加入', '付费加入'].map((name, value) => ({ name, value }))

/** What the user has narrowed the square to, beside the keyword and the place from which they look. */
export type Conditions = SearchPlace &
  Required<Pick<GroupSearch, 'categoryId' | 'sortType' | 'minAge' | 'maxAge' | 'joinType' | 'tags'>>

export const unnarrowed = (): Conditions => ({
  categoryId: '',
  ...anyPlace(),
  sortType: '',
  minAge: '',
  maxAge: '',
  joinType: '',
  tags: '',
})
