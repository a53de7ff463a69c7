import { _get } from './core'

export interface DistanceOption {
  id: number
  valueStr: string
  /** their order */
  sort: number
}

/** What a search can be narrowed to around a place. */
export interface PlaceOptions {
  distances: DistanceOption[]
  districts: { name: string; code: string }[]
}

const at = (longitude: number, latitude: number) => ({ location: `${longitude},${latitude}` })

export const placeNames = {
  getFilterOptions: (longitude: number, latitude: number) =>
    _get<PlaceOptions>('/activity/filter-options', at(longitude, latitude)),

  /** Both are empty far from every city. */
  getFormattedAddress: (longitude: number, latitude: number) =>
    _get<{ city: string; district: string }>('/activity/getFormattedAddress', at(longitude, latitude)),
}
