/** A place on the globe, in degrees, as Chinese maps and phones give it. */
export interface Spot {
  /**
   * Longitude comes first in the tables and in query text too. Swapped, 北京市 would get latitude
   * 116.407, which `isOnEarth` refuses.
   */
  longitude: number
  latitude: number
}

interface Named extends Spot {
  name: string
}

/**
 * The address starts with the city and district found by `districtAt`, so a search for a
 * district's name also finds the places in it.
 */
export interface Place extends Named {
  address: string
}

/** Further away than this from its middle, a place belongs to no city. */
const CITY_REACH = 120

interface City extends Named {
  /** the same as the name for cities that belong to no province */
  province: string
}

/**
 * Reads one spot per line, its fields parted by single spaces. The trimming lets tables be
 * indented; a second space between fields would shift the numbers.
 */
const spots = (table: string): Named[] =>
  table
    .trim()
    .split('\n')
    .map((line) => {
      const [name = '', longitude, latitude] = line.trim().split(' ')
      return { name, longitude: Number(longitude), latitude: Number(latitude) }
    })

/**
 * Keys are provinces, values tables for `spots`. A new city needs its own line, with its middle as
 * the point that distances are measured from.
 */
const provinces: Record<string, string> = {
  北京市: '北京市 116.407 39.904',
  上海市: '上海市 121.474 31.230',
  天津市: '天津市 117.201 39.085',
  重庆市: '重庆市 106.551 29.563',
  河北省: `石家庄市 114.515 38.042
    唐山市 118.180 39.631
    保定市 115.465 38.874`,
  山西省: '太原市 112.549 37.871',
  内蒙古自治区: '呼和浩特市 111.749 40.843',
  辽宁省: `沈阳市 123.465 41.677
    大连市 121.615 38.914`,
  吉林省: '长春市 125.324 43.817',
  黑龙江省: '哈尔滨市 126.535 45.803',
  江苏省: `南京市 118.797 32.060
    苏州市 120.585 31.299
    无锡市 120.312 31.491`,
  浙江省: `杭州市 120.155 30.274
    宁波市 121.550 29.875
    温州市 120.699 27.994`,
  安徽省: '合肥市 117.227 31.821',
  福建省: `福州市 119.297 26.075
    厦门市 118.089 24.480`,
  江西省: '南昌市 115.858 28.683',
  山东省: `济南市 117.120 36.651
    青岛市 120.383 36.067`,
  河南省: '郑州市 113.625 34.747',
  湖北省: '武汉市 114.305 30.593',
  湖南省: '长沙市 112.938 28.228',
  广东省: `广州市 113.264 23.129
    深圳市 114.058 22.543
    珠海市 113.577 22.271
    佛山市 113.122 23.022
    东莞市 113.752 23.021`,
  广西壮族自治区: `南宁市 108.366 22.817
    桂林市 110.290 25.274`,
  海南省: `海口市 110.199 20.044
    三亚市 109.512 18.253`,
  四川省: '成都市 104.066 30.573',
  贵州省: '贵阳市 106.630 26.648',
  云南省: `昆明市 102.833 24.880
    大理市 100.268 25.606`,
  西藏自治区: '拉萨市 91.141 29.646',
  陕西省: '西安市 108.940 34.342',
  甘肃省: '兰州市 103.834 36.061',
  青海省: '西宁市 101.778 36.617',
  宁夏回族自治区: '银川市 106.231 38.487',
  新疆维吾尔自治区: '乌鲁木齐市 87.617 43.826',
}

/**
 * Copies the province from the key onto each city, so that a lookup by distance can answer both
 * names at once.
 */
const cities: City[] = Object.entries(provinces).flatMap(([province, table]) =>
  spots(table).map((city) => ({ ...city, province })),
)

/** The districts of the cities in which people look around here. */
const districts: Record<string, Named[]> = {
  北京市: spots(`
    东城区 116.416 39.928
    西城区 116.366 39.912
    朝阳区 116.443 39.922
    海淀区 116.298 39.960
    丰台区 116.287 39.858
    石景山区 116.223 39.906
    门头沟区 116.102 39.940
    通州区 116.657 39.910
    顺义区 116.654 40.130
    昌平区 116.231 40.221
    大兴区 116.341 39.727
    怀柔区 116.632 40.316`),
  上海市: spots(`
    黄浦区 121.484 31.231
    徐汇区 121.437 31.188
    静安区 121.447 31.228
    浦东新区 121.544 31.221
    杨浦区 121.526 31.260
    长宁区 121.424 31.220`),
  广州市: spots(`
    天河区 113.361 23.125
    越秀区 113.267 23.129
    海珠区 113.317 23.084
    荔湾区 113.244 23.126`),
  深圳市: spots(`
    南山区 113.930 22.533
    福田区 114.055 22.521
    罗湖区 114.131 22.548
    宝安区 113.884 22.555`),
  成都市: spots(`
    锦江区 104.083 30.657
    青羊区 104.062 30.674
    武侯区 104.043 30.642
    成华区 104.101 30.660`),
}

/**
 * Built while the module loads, and `districtAt` is called for each line. It must therefore stay
 * below `CITY_REACH`, `cities` and `districts`, which can't be read before they are set.
 */
const places: Place[] = `
  天安门广场 116.3975 39.9033 东长安街
  故宫博物院 116.3970 39.9177 景山前街4号
  王府井大街 116.4110 39.9135 王府井大街
  国家图书馆 116.3250 39.9430 中关村南大街33号
  南锣鼓巷 116.4030 39.9370 南锣鼓巷
  什刹海公园 116.3850 39.9410 羊房胡同
  北海公园 116.3890 39.9250 文津街1号
  天坛公园 116.4107 39.8822 天坛东里甲1号
  地坛公园 116.4160 39.9530 安定门外大街
  雍和宫 116.4170 39.9470 雍和宫大街12号
  三里屯太古里 116.4550 39.9350 三里屯路19号
  朝阳公园 116.4800 39.9440 朝阳公园南路1号
  798艺术区 116.4950 39.9840 酒仙桥路4号
  奥林匹克森林公园 116.3930 40.0230 科荟路33号
  清华大学 116.3260 40.0030 双清路30号
  颐和园 116.2750 39.9990 新建宫门路19号
  香山公园 116.1880 39.9900 买卖街40号
  苹果园地铁站 116.1770 39.9260 苹果园南路
  北京南站 116.3780 39.8650 永外大街12号
  潭柘寺 116.0300 39.9050 潭柘寺镇
  环球影城 116.6790 39.8540 梨园镇
  外滩 121.4900 31.2400 中山东一路
  人民广场 121.4750 31.2300 人民大道
  豫园 121.4920 31.2270 安仁街132号
  静安寺 121.4450 31.2230 南京西路1686号
  陆家嘴中心绿地 121.5050 31.2370 陆家嘴环路
  广州塔 113.3245 23.1064 阅江西路222号
  越秀公园 113.2660 23.1400 解放北路988号
  天河体育中心 113.3260 23.1370 天河路299号
  沙面公园 113.2440 23.1070 沙面南街
  深圳湾公园 113.9480 22.5180 滨海大道
  海上世界 113.9150 22.4860 望海路
  莲花山公园 114.0590 22.5560 红荔路6030号
  春熙路 104.0770 30.6560 春熙路
  宽窄巷子 104.0560 30.6690 金河路口
  人民公园 104.0580 30.6580 少城路12号
  望江楼公园 104.0890 30.6320 望江路30号`
  .trim()
  .split('\n')
  .map((line) => {
    // The street is the fourth field and ends at the next space, so neither names nor streets may
    // contain one.
    const [name = '', longitude, latitude, street = ''] = line.trim().split(' ')
    const spot = { longitude: Number(longitude), latitude: Number(latitude) }
    // The line of 王府井大街 lies nearest to 东城区, so its address becomes 北京市东城区王府井大街.
    return { ...spot, name, address: districtAt(spot) + street }
  })

/**
 * Great-circle distance by the haversine formula, in kilometres; the order of the two spots
 * doesn't matter.
 */
export function kilometres(one: Spot, other: Spot) {
  const rad = Math.PI / 180
  const dx = (other.longitude - one.longitude) * rad
  const dy = (other.latitude - one.latitude) * rad
  // Half angles keep the result precise for spots close together, where a formula with an arc
  // cosine loses digits.
  const h =
    Math.sin(dy / 2) ** 2 +
    Math.cos(one.latitude * rad) * Math.cos(other.latitude * rad) * Math.sin(dx / 2) ** 2
  // 12,742 km is the earth's mean diameter. One degree of latitude comes out as about 111.2 km,
  // which agrees with `DEGREE` in searchPlace.ts.
  return 12_742 * Math.asin(Math.sqrt(h))
}

/**
 * Comparisons with NaN are false, so this also refuses coordinates that could not be read; callers
 * use NaN for missing parts. The limits 180 and 90 themselves pass.
 */
export const isOnEarth = ({ longitude, latitude }: Spot) =>
  Math.abs(longitude) <= 180 && Math.abs(latitude) <= 90

/**
 * Undefined for an empty list. The comparison is strict, so of two equally near the earlier one in
 * the list wins.
 */
function nearest<T extends Spot>(spot: Spot, among: readonly T[]): T | undefined {
  let best: T | undefined
  let least = Infinity
  for (const one of among) {
    const distance = kilometres(spot, one)
    if (distance < least) [best, least] = [one, distance]
  }
  return best
}

/** The larger city that a place belongs to. */
export function cityAt(spot: Spot): City | undefined {
  // The nearest is chosen before the reach is checked because the circles of cities overlap: the
  // middle of 天津市 is about 114 km from that of 北京市, yet belongs to 天津市.
  const city = nearest(spot, cities)
  return city && kilometres(spot, city) <= CITY_REACH ? city : undefined
}

/**
 * Empty for a city without a table of districts, and for "", which callers pass when no city is
 * near.
 */
export const districtsOf = (city: string): string[] => (districts[city] ?? []).map(({ name }) => name)

/** City and district in words, as "北京市东城区"; "" far from every city. */
export function districtAt(spot: Spot): string {
  const city = cityAt(spot)
  // A city without a table, such as 杭州市, gives its name alone. The city's name must stay in front:
  // placeNames.ts cuts it off by length to get the district.
  return city ? city.name + (nearest(spot, districts[city.name] ?? [])?.name ?? '') : ''
}

/** Named places whose name or address holds the keyword. */
export const placesCalled = (keyword: string): Place[] =>
  places.filter(({ name, address }) => (name + address).includes(keyword))

/** The same around a spot, the nearest first. */
export function placesAround(spot: Spot, keyword = '', within = 50): Place[] {
  // An empty keyword is contained in any text, so it keeps all places. The distance is worked out
  // once per place, used for filtering and sorting, and then dropped.
  return placesCalled(keyword)
    .map((place) => ({ place, distance: kilometres(spot, place) }))
    .filter(({ distance }) => distance <= within)
    .sort((a, b) => a.distance - b.distance)
    .map(({ place }) => place)
}
