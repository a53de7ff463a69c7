/*
 * Draws an SVG street map around a point without any map data. Coordinates become pixels of a
 * fixed globe, and streets, blocks and rivers come from hashing their index on a grid that starts
 * at the globe's corner. Nothing is random or stored, so the same arguments give the same picture.
 * Real places are added as labels where there is room, and the layers are then painted from the
 * ground up.
 */
import { escaped } from '../base/page'
import { placesAround, type Spot } from './places'

/** Pixels of the whole globe at the zoom at which streets are laid out. */
const GLOBE = 256 * 2 ** 14
/**
 * The distance between two streets in globe pixels, roughly 535 metres at the equator.
 */
const BLOCK = 56

const roads = '和平 学府 建国 平安 长青 文汇 新华 花园 清河 春晖 南湖 东风 朝晖 光华 翠竹 云山'.split(' ')

/** A fixed number from 0 to 1 for a pair of whole ones. */
function chance(a: number, b: number) {
  // Math.imul keeps the products within 32 bits, where plain multiplication would lose the low
  // digits. The unsigned shift before the division keeps the result from 0 up to, but never
  // reaching, 1, so it can pick from a list by index. Other constants would redraw every map.
  let h = Math.imul(a ^ 0x9e3779b9, 0x85ebca6b) ^ Math.imul(b + 0x7f4a7c15, 0xc2b2ae35)
  h = Math.imul(h ^ (h >>> 15), 0x2c1b3c6d)
  return ((h ^ (h >>> 13)) >>> 0) / 2 ** 32
}

/**
 * Web Mercator: longitude 0, latitude 0 lands at half of GLOBE both ways, and y grows southwards.
 * The sine is clamped because at the poles the logarithm would be infinite.
 */
function onGlobe({ longitude, latitude }: Spot) {
  const sine = Math.min(Math.max(Math.sin((latitude * Math.PI) / 180), -0.9999), 0.9999)
  return {
    x: ((longitude + 180) / 360) * GLOBE,
    y: (0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)) * GLOBE,
  }
}

/**
 * A believable map with its marker in the middle. All of it follows from the coordinates, so a place always looks the
 * same, and two maps fit together.
 */
export function drawMap(middle: Spot, zoom: number, width: number, height: number) {
  // Screen pixels for each globe pixel: 1 at zoom 14, a quarter at zoom 12. The step below grows
  // as this shrinks, 224 at zoom 12, so streets stay 56 screen pixels apart at whole zooms and
  // their number depends on the picture's size, not the zoom.
  const scale = 2 ** (zoom - 14)
  // From far away only every second, fourth … street can be told apart; close by there are lanes between them.
  const step = BLOCK * 2 ** Math.round(Math.log2(1 / scale))
  const { x, y } = onGlobe(middle)
  const [left, top] = [x - width / 2 / scale, y - height / 2 / scale]
  const at = (value: number) => Math.round(value * 10) / 10
  const px = (value: number) => at((value - left) * scale)
  const py = (value: number) => at((value - top) * scale)
  // One more on both sides, since a street can stray up to 0.34 of a step from its grid line and
  // so reach into the picture from outside.
  const [firstColumn, lastColumn] = [
    Math.floor(left / step) - 1,
    Math.ceil((left + width / scale) / step) + 1,
  ]
  const [firstRow, lastRow] = [Math.floor(top / step) - 1, Math.ceil((top + height / scale) / step) + 1]

  // Streets leave their grid a little, each in its own way.
  const column = (i: number, along: number) =>
    (i + (chance(i, 1) - 0.5) * 0.5 + Math.sin(along / step / 3 + i) * 0.09) * step
  // The shift is at most 0.25 for the street and 0.09 for its bends. Neighbours thus stay at least
  // 0.32 of a step apart and never cross.
  const row = (j: number, along: number) =>
    (j + (chance(2, j) - 0.5) * 0.5 + Math.sin(along / step / 4 + j) * 0.09) * step
  // Blocks and streets share these corners, so the edges of a block run exactly under its streets.
  const corner = (i: number, j: number) => `${px(column(i, j * step))} ${py(row(j, i * step))}`
  const isMain = (n: number) => n % 4 === 0

  const green: string[] = []
  const houses: string[] = []
  const streets: string[] = []
  const mains: string[] = []
  const names: string[] = []
  const line = (points: string[]) => `M${points.join('L')}`
  const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, n) => from + n)

  for (const i of range(firstColumn, lastColumn)) {
    for (const j of range(firstRow, lastRow)) {
      const block = `M${corner(i, j)}L${corner(i + 1, j)}L${corner(i + 1, j + 1)}L${corner(i, j + 1)}Z`
      // About a tenth of the blocks are green and 28 in 100 are built up; the rest show the bare
      // ground.
      const kind = chance(i, j)
      if (kind < 0.1) green.push(block)
      else if (kind > 0.72) houses.push(block)
    }
    const street = line(range(firstRow, lastRow).map((j) => corner(i, j)))
    ;(isMain(i) ? mains : streets).push(street)
  }
  for (const j of range(firstRow, lastRow)) {
    const street = line(range(firstColumn, lastColumn).map((i) => corner(i, j)))
    ;(isMain(j) ? mains : streets).push(street)
    if (!isMain(j)) continue
    const name = `${roads[Math.floor(chance(j, 5) * roads.length)]}路`
    for (const i of range(firstColumn, lastColumn)) {
      // Names stand between the second and third column after a main one, away from the crossings
      // of main streets.
      if (i % 4 !== 2) continue
      const along = (i + 0.5) * step
      names.push(`<text x="${px(along)}" y="${at(py(row(j, along)) + 3.5)}">${name}</text>`)
    }
  }

  // A river that winds from west to east, one every few kilometres.
  const RIVER = BLOCK * 14
  // Measured in globe pixels and not in steps, so rivers keep their place at every zoom. Each
  // stays in its own band of 784: its middle lies between 0.3 and 0.7 of it, at least 235 from the
  // edge, and it swings by 112 at most.
  const water = range(Math.floor(top / RIVER) - 1, Math.ceil((top + height / scale) / RIVER) + 1).map((n) => {
    const bank = (along: number) =>
      (n + 0.3 + chance(n, 9) * 0.4) * RIVER + Math.sin(along / 310 + n) * 90 + Math.sin(along / 127) * 22
    // The points run from 5% before the left edge to 5% past the right one, which hides the round
    // ends of the line.
    const points = range(0, 24).map((k) => {
      const along = left + ((k / 24) * 1.1 - 0.05) * (width / scale)
      return `${px(along)} ${py(bank(along))}`
    })
    return line(points)
  })

  // The marker has its place already, and no name covers another.
  const taken = [[width / 2, height / 2 - 16] as const]
  const labels = placesAround(middle).flatMap((place) => {
    const spot = onGlobe(place)
    const [cx, cy] = [px(spot.x), py(spot.y)]
    if (cx < 30 || cy < 12 || cx > width - 30 || cy > height - 16) return []
    // Whoever comes first keeps the room, so the order of placesAround decides which names are
    // shown.
    if (taken.some(([x, y]) => Math.abs(x - cx) < 62 && Math.abs(y - cy) < 26)) return []
    taken.push([cx, cy])
    return `<circle cx="${cx}" cy="${cy}" r="3"/><text x="${cx}" y="${cy + 14}">${escaped(place.name)}</text>`
  })

  // Lines grow with the zoom only within limits: from zoom 15 on, a main street stays 20 pixels
  // wide.
  const thick = Math.min(Math.max(scale, 0.6), 2)
  // Later shapes cover earlier ones, so streets cross the rivers like bridges. Main streets are
  // painted twice, the wider stroke leaving a darker rim. The marker's tip, not its head, is on
  // the middle.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">
<rect width="${width}" height="${height}" fill="#f3f1ec"/>
<path d="${houses.join('')}" fill="#e9e6df"/><path d="${green.join('')}" fill="#cfe6c6"/>
<g fill="none" stroke-linejoin="round" stroke-linecap="round">
<path d="${water.join('')}" stroke="#a9d3ee" stroke-width="${at(20 * thick)}"/>
<path d="${streets.join('')}" stroke="#fff" stroke-width="${at(4 * thick)}"/>
<path d="${mains.join('')}" stroke="#f2cf85" stroke-width="${at(10 * thick)}"/>
<path d="${mains.join('')}" stroke="#fde9b8" stroke-width="${at(8 * thick)}"/></g>
<g font-family="system-ui,'PingFang SC','Microsoft YaHei','Noto Sans CJK SC',sans-serif" text-anchor="middle" paint-order="stroke" stroke="#fff" stroke-width="2.5" stroke-linejoin="round">
<g font-size="9" fill="#8a7747" stroke="#fde9b8">${names.join('')}</g>
<g font-size="11" fill="#4a6a8c">${labels.join('')}</g></g>
<g transform="translate(${width / 2} ${height / 2})"><ellipse rx="7" ry="2.6" fill="#0003"/>
<path d="M0 0C-4-9-13-14-13-24a13 13 0 0 1 26 0C13-14 4-9 0 0Z" fill="#e5484d" stroke="#fff" stroke-width="1.5"/><circle cy="-24" r="5" fill="#fff"/></g></svg>`
}
