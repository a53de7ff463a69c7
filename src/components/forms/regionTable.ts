import table from 'virtual:regions'

interface Region {
  name: string
}

interface Province extends Region {
  cities: Region[]
}

/** The provinces of China with their cities. */
export const REGION_TABLE: Province[] = table.split('\n').map((line) => {
  const [name, ...cities] = line.split(' ') as [string, ...string[]]
  return { name, cities: cities.map((city) => ({ name: city })) }
})

/** Where a text such as "广东省 深圳市", "北京 东城区" or "深圳市" belongs; the first city when nobody can tell. */
export function regionOf(text: string): [province: string, city: string] {
  const [first = '', second = ''] = text.trim().split(/\s+/)
  const named = (name: string) => (region: Region) => !!name && region.name.startsWith(name)
  const province =
    REGION_TABLE.find(named(first)) ?? REGION_TABLE.find(({ cities }) => cities.some(named(first)))
  const { name, cities } = province ?? REGION_TABLE[0]!
  const city = cities.find(named(second)) ?? cities.find(named(first)) ?? cities[0]!
  return [name, city.name]
}
