import type { ActivitySearch } from '@/api'
import { anyPlace } from '@/components/groups/searchPlace'

export const sorts = ['智能排序', '热门优先', '附近优先', '最新优先', '最快开始优先'].map((text, value) => ({
  text,
  value,
}))

/** What the user has narrowed the list to, beside the words and the place from which they look. */
export type Conditions = Omit<ActivitySearch, 'pageNo' | 'pageSize' | 'keyword' | 'location' | 'startAt'>

export const unnarrowed = (): Conditions => ({
  categoryId: '',
  ...anyPlace(),
  sortType: 0,
  costType: '',
  minAge: '',
  maxAge: '',
  startTime: '',
})
