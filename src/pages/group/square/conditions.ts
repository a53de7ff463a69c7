import type { GroupSearch } from '@/api'
import { anyPlace, type SearchPlace } from '@/components/groups/searchPlace'

export const sorts = ['智能排序', '热门优先', '附近优先', '最新优先'].map((text, value) => ({ text, value }))
export const joinTypes = ['自由加入', '审核加入', '付费加入'].map((name, value) => ({ name, value }))
/** By their youngest. */
export const ages = [
  { name: '18-25岁', value: 18, maxAge: 25 },
  { name: '26-35岁', value: 26, maxAge: 35 },
  { name: '36-45岁', value: 36, maxAge: 45 },
  { name: '46岁以上', value: 46, maxAge: 100 },
]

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
