import { expect, test } from 'vitest'
import { REGION_TABLE, regionOf } from './regionTable'

test('names provinces and cities, and nothing that is only a heading', () => {
  const cities = REGION_TABLE.flatMap((province) => province.cities.map(({ name }) => name))
  expect(REGION_TABLE.map(({ name }) => name)).toContain('澳门特别行政区')
  expect(cities).toEqual(expect.arrayContaining(['深圳市', '东城区', '万州区', '济源市', '仙桃市']))
  expect(cities.filter((name) => name.length < 2 || /直辖/.test(name))).toEqual([])
  expect(REGION_TABLE.filter((province) => !province.cities.length)).toEqual([])
})

test.each([
  ['广东省 深圳市', '广东省', '深圳市'],
  ['北京 东城区', '北京市', '东城区'],
  ['深圳市', '广东省', '深圳市'],
  ['上海市', '上海市', '黄浦区'],
  ['', '北京市', '东城区'],
  ['Berlin', '北京市', '东城区'],
])('finds %j', (text, province, city) => expect(regionOf(text)).toEqual([province, city]))
