/** Where one looks: in the whole city, so far around, or in a district. */
export const Scope = { City: 1, Around: 2, District: 3 } as const

export interface SearchPlace {
  scope: number
  /** of a distance */
  filterOptionId: number | ''
  districtCode: string
}

/** Nowhere in particular. */
export const anyPlace = (): SearchPlace => ({ scope: Scope.City, filterOptionId: '', districtCode: '' })
