import type { Where } from '@/components/groups/useWhere'
import { type Conditions, unnarrowed } from './conditions'

/** What the advanced search is opened with and hands back; what is missing narrows nothing. */
export interface AdvancedFilters {
  keyword?: string
  categoryId?: number | ''
  /** a place's name */
  location?: string
  longitude?: number | null
  latitude?: number | null
  queryDistance?: number
  queryMinAge?: number | string
  queryMaxAge?: number | string
  tags?: string
  joinType?: number | ''
}

declare global {
  interface PageQueries {
    '/pages/group/GroupAdvancedSearchPage': { searchParams: string }
  }
  interface PageOffers {
    handleAdvancedSearch: (filters: AdvancedFilters) => void
  }
  interface AppEvents {
    advancedSearchResult: [filters: AdvancedFilters]
  }
}

/** The conditions in force, as the advanced search takes them. */
export const advancedOf = (
  { categoryId, minAge, maxAge, tags, joinType }: Conditions,
  keyword: string,
  { spot, name }: Where,
): AdvancedFilters => ({
  keyword,
  categoryId,
  ...(spot.value && { location: name.value, ...spot.value }),
  queryMinAge: minAge,
  queryMaxAge: maxAge,
  tags,
  joinType,
})

/** Distance and district stay as they are, unless everything was reset: then no place comes back. */
export function conditionsOf(filters: AdvancedFilters, before: Conditions): Conditions {
  const number = (value?: number | string | null) =>
    value === undefined || value === '' ? '' : Number(value)
  const { scope, filterOptionId, districtCode } = filters.longitude ? before : unnarrowed()
  return {
    ...unnarrowed(),
    scope,
    filterOptionId,
    districtCode,
    sortType: before.sortType,
    categoryId: number(filters.categoryId),
    minAge: number(filters.queryMinAge),
    maxAge: number(filters.queryMaxAge),
    tags: filters.tags ?? '',
    joinType: number(filters.joinType),
  }
}
