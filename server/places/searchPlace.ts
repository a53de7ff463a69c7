import type { FastifyRequest } from 'fastify'
import { Refusal } from '../base/answers'
import { type Check, decimal, text, whole } from '../base/checks'
import { input } from '../base/input'
import { distances, spot } from './placeNames'
import { cityAt, isOnEarth, kilometres, type Spot } from './places'

const Scope = { City: 1, Around: 2, District: 3 } as const
/** Kilometres to a degree of latitude. */
const DEGREE = 111.2

const maybe: Check<Spot | undefined> = (value) => (text(value) ? spot(value) : undefined)

/** Where somebody looks, as pages say it; to be read with the other fields of a search. */
export const placeAsked = { location: maybe, scope: whole, filterOptionId: whole, districtCode: text }

export interface SearchPlace {
  here?: Spot
  /** "" for any, also below */
  city: string
  district: string
  /** in kilometres, 0 for any distance */
  within: number
}

interface Asked {
  location?: Spot
  scope: number
  filterOptionId: number
  districtCode: string
}

/** Within a distance, in a district, or in the whole city. */
export const placeOf = ({ location: here, scope, filterOptionId, districtCode }: Asked): SearchPlace => ({
  here,
  city: here && scope !== Scope.Around ? (cityAt(here)?.name ?? '') : '',
  district: scope === Scope.District ? districtCode : '',
  within: (here && scope === Scope.Around && distances.find(({ id }) => id === filterOptionId)?.value) || 0,
})

/** Where somebody looks around, and how many kilometres far. */
export function around(request: FastifyRequest): { here: Spot; within: number } {
  const asked = { longitude: decimal, latitude: decimal, distance: decimal }
  const { distance: within, ...here } = input(request, asked)
  if (!isOnEarth(here) || !(within > 0)) throw new Refusal(400, '没有收到有效的位置')
  return { here, within }
}

/** In degrees: some 500 m. */
const GRID = 0.005

/**
 * In SQL, how a place is kept that may be somebody's home. Who asks for distances says from where, and from many sides
 * they tell any place that is kept as it is.
 */
export const coarse = (degrees: string) => `round(${degrees} / ${GRID}) * ${GRID}`

/** In kilometres, to a place that is kept like this. */
export const roughDistance = (here: Spot, there: Spot) =>
  Math.max(0.5, Math.round(kilometres(here, there) * 10) / 10)

/**
 * In SQL, the square of how far a row's `longitude` and `latitude` are on a flat map, on which the nearest are the same;
 * `?2` to `?4` are what `flatMap` gives.
 */
export const FAR = `(longitude - ?2) * (longitude - ?2) * ?4 + (latitude - ?3) * (latitude - ?3) * ${DEGREE ** 2}`

export const flatMap = (here?: Spot): [number | null, number | null, number | null] =>
  here
    ? [here.longitude, here.latitude, (DEGREE * Math.cos((here.latitude * Math.PI) / 180)) ** 2]
    : [null, null, null]

/** In kilometres, as pages show it: never 0, which would read as unknown. */
export const distanceBetween = (here: Spot, there: Spot) =>
  Math.max(Math.round(kilometres(here, there) * 1000), 10) / 1000
