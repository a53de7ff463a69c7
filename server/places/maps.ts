/*
 * Answers map requests from the tables in places.ts: a drawn map, places around a spot or by
 * keyword, and the city of a spot. A handler reads its query through `input`, whose checks here
 * refuse a bad location but bend odd numbers into range, then passes the result to a lookup or to
 * `drawMap`. Nothing is kept between requests.
 */
import { Refusal } from '../base/answers'
import { text } from '../base/checks'
import { input } from '../base/input'
import { open } from '../base/signedIn'
import type { Feature } from '../context'
import { drawMap } from './drawMap'
import { cityAt, isOnEarth, type Place, placesAround, placesCalled, type Spot } from './places'

/** Plays the map web service. Its pictures load without a token, so it answers everybody. */
export const maps: Feature = {
  name: 'maps',

  serve(app) {
    app.get('/v3/staticmap', open, (request, reply) => {
      const asked = input(request, { location: spot, zoom: within(3, 18, 14), size: text })
      // Either side is clamped by itself: "2000*20" becomes 1024 by 50.
      const [width, height] = (asked.size || '400*200').split('*').map(within(50, 1024, 400))
      return reply
        .headers({
          'content-type': 'image/svg+xml',
          'cache-control': 'public, max-age=604800',
          'content-security-policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
        })
        .send(drawMap(asked.location, asked.zoom, width!, height!))
    })

    app.get('/v3/place/around', open, (request) => {
      const { location, keywords } = input(request, { location: spot, keywords: text })
      return found(placesAround(location, keywords.trim()))
    })

    app.get('/v3/place/text', open, (request) =>
      found(placesCalled(input(request, { keywords: text }).keywords.trim())),
    )

    app.get('/v3/geocode/regeo', open, (request) => {
      const city = cityAt(input(request, { location: spot }).location)
      if (!city) return { status: '1' }
      const { name, province } = city
      // A city such as 北京市 is its own province, so its name is given once, as the province, and
      // city stays empty.
      const addressComponent = { province, city: name === province ? '' : name }
      return { status: '1', regeocode: { addressComponent } }
    })
  },
}

const found = (places: Place[]) => ({
  status: '1',
  pois: places.map(({ name, address, longitude, latitude }) => ({
    name,
    address,
    location: `${longitude},${latitude}`,
  })),
})

function spot(value: unknown): Spot {
  const numbers = /^(-?\d{1,3}(?:\.\d{1,15})?),(-?\d{1,2}(?:\.\d{1,15})?)$/.exec(text(value))
  // Text that doesn't match leaves NaN, which `isOnEarth` turns down, so one check covers both bad
  // form and bad range.
  const found = { longitude: Number(numbers?.[1] ?? NaN), latitude: Number(numbers?.[2] ?? NaN) }
  if (!isOnEarth(found)) throw new Refusal(400, '没有收到有效的位置')
  return found
}

/**
 * Zero and unreadable text both fall back to the default before clamping. With (3, 18, 14), "25"
 * gives 18, "1" gives 3, and "abc" or "0" gives 14.
 */
const within = (least: number, greatest: number, otherwise: number) => (value: unknown) =>
  Math.min(Math.max(Math.round(Number(value || otherwise)) || otherwise, least), greatest)
