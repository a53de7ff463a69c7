import type { DistanceOption, PlaceOptions } from '../../src/api'
import { ok } from '../base/answers'
import { type Check, Malformed, text } from '../base/checks'
import { input } from '../base/input'
import type { Feature } from '../context'
import { cityAt, districtAt, districtsOf, isOnEarth, type Spot } from './places'

/** How far around people look, in kilometres. An id never changes its meaning. */
export const distances = [1, 3, 5, 10, 20, 50].map((value, i) => ({ id: i + 1, value }))

/** What a place is called, and what there is around it to narrow a search to. */
export const placeNames: Feature = {
  name: 'placeNames',

  serve(app) {
    app.get('/activity/filter-options', (request) => {
      const city = cityAt(input(request, { location: spot }).location)?.name ?? ''
      return ok({
        distances: distances.map(({ id, value }, sort): DistanceOption => ({
          id,
          valueStr: `${value}km`,
          sort,
        })),
        districts: districtsOf(city).map((name) => ({ name, code: city + name })),
      } satisfies PlaceOptions)
    })

    app.get('/activity/getFormattedAddress', (request) => {
      const { location } = input(request, { location: spot })
      const city = cityAt(location)?.name ?? ''
      return ok({ city, district: districtAt(location).slice(city.length) || city })
    })
  },
}

/** Longitude and latitude, with a comma between them. */
export const spot: Check<Spot> = (value) => {
  const [longitude = NaN, latitude = NaN] = text(value).split(',').map(Number)
  if (!isOnEarth({ longitude, latitude })) throw new Malformed('没有收到有效的位置')
  return { longitude, latitude }
}
