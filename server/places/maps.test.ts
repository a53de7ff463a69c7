/*
 * Tests the place lookup directly, and then the map paths over HTTP, asked without a token. Both
 * use Beijing as a spot with known surroundings and a point in the ocean as one with none.
 */
import { expect, test } from 'vitest'
import { testApp } from '../testApp'
import { maps } from './maps'
import { districtAt, placesAround } from './places'

const BEIJING = { longitude: 116.3975, latitude: 39.9087 }
const SEA = { longitude: 0, latitude: 0 }

test('a place has its district, its street and its neighbours', () => {
  expect(districtAt({ longitude: 113.93, latitude: 22.53 })).toBe('深圳市南山区')
  expect(districtAt({ longitude: 125.3, latitude: 43.8 })).toBe('长春市')
  expect(districtAt(SEA)).toBe('')
  expect(placesAround(BEIJING).length).toBeGreaterThan(15)
  expect(placesAround(BEIJING, '公园')[0]?.name).toBe('北海公园')
  expect(placesAround(SEA)).toEqual([])
})

test('maps answer everybody, and take numbers within bounds alone', async () => {
  const { ask, get } = await testApp([maps])
  const city = (location: string) => ask('', `/v3/geocode/regeo?location=${location}`)
  expect(await city('116.4,39.9')).toMatchObject({
    regeocode: { addressComponent: { province: '北京市', city: '' } },
  })
  // An ordinary city is named in `city`, while Beijing above has it empty and is named as the
  // province.
  expect(await city('113.3,23.1')).toMatchObject({ regeocode: { addressComponent: { city: '广州市' } } })
  expect(await city('0,0')).toEqual({ status: '1' })

  const picture = (query: string) => get('', `/v3/staticmap?${query}`)
  const map = await picture('location=116.3975,39.9087&zoom=14&size=400*200')
  expect(map.headers['content-type']).toBe('image/svg+xml')
  expect(map.body).toMatch(/^<svg [^>]*width="400" height="200"/)
  // A picture is still drawn here: the width is cut to 1024, and a height that is no number
  // becomes 400.
  expect((await picture('location=116.3975,39.9087&zoom=1e9&size=9999*x')).body).toMatch(
    /width="1024" height="400"/,
  )
  // A bad location is refused instead: empty, out of range either way, not a number, or with
  // markup behind it.
  for (const odd of ['', '181,0', '1,2<script>', 'NaN,1', '1,91']) {
    expect((await picture(`location=${encodeURIComponent(odd)}`)).json()).toMatchObject({ code: 400 })
  }
})
