import type { GroupSearch } from '@/api'

export const sorts = ['智能排序', '热门优先', '附近优先', '最新优先'].map((text, value) => ({ text, value }))
export const joinTypes = ['自由加入', '审核加入', '付费加入'].map((name, value) => ({ name, value }))
/** By their youngest. */
export const ages = [
  { name: '18-25岁', value: 18, maxAge: 25 },
  { name: '26-35岁', value: 26, maxAge: 35 },
  { name: '36-45岁', value: 36, maxAge: 45 },
  { name: '46岁以上', value: 46, maxAge: 100 },
]

/** Where one looks: in the whole city, so far around, or in a district. */
export const Scope = { City: 1, Around: 2, District: 3 } as const

/** What the user has narrowed the square to, beside the keyword and the place from which they look. */
export type Conditions = Required<
  Pick<
    GroupSearch,
    | 'categoryId'
    | 'scope'
    | 'filterOptionId'
    | 'districtCode'
    | 'sortType'
    | 'minAge'
    | 'maxAge'
    | 'joinType'
    | 'tags'
  >
>

export const unnarrowed = (): Conditions => ({
  categoryId: '',
  scope: Scope.City,
  filterOptionId: '',
  districtCode: '',
  sortType: '',
  minAge: '',
  maxAge: '',
  joinType: '',
  tags: '',
})
