import { areaList } from '@vant/area-data'
import type { Plugin } from 'vite'

const moduleName = 'virtual:regions'
const { province_list: provinces, city_list: cities, county_list: counties } = areaList

/** "县" and the like only hold together what lies below; so does a city that is the whole province, as Beijing. */
const isNoCity = (name: string, province: string) =>
  name === province || /^(县|省直辖县|自治区直辖县级行政区划)$/.test(name)

const below = (list: Record<string, string>, code: string) =>
  Object.entries(list).filter(([other]) => other.startsWith(code))

/** One line for each province: its name, then those of its cities. */
function table() {
  const lines = Object.entries(provinces).map(([code, province]) => {
    const names = below(cities, code.slice(0, 2)).flatMap(([city, name]) =>
      isNoCity(name, province) ? below(counties, city.slice(0, 4)).map(([, county]) => county) : [name],
    )
    return [province, ...names].join(' ')
  })
  return lines.join('\n')
}

/** The provinces of China and their cities, as `virtual:regions`: a tenth of what the package would weigh. */
export function regions(): Plugin {
  return {
    name: 'regions',
    resolveId: (id) => (id === moduleName ? id : undefined),
    load: (id) => (id === moduleName ? `export default ${JSON.stringify(table())}` : undefined),
  }
}
