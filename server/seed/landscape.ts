/** A drawn view of hills, for whatever shows the mountains. */
interface Landscape {
  /**
   * Both go into a vertical gradient: `above` colours its top and `below` its bottom.
   */
  sky: [above: string, below: string]
  sun: string
  /** from the farthest to the nearest */
  hills: string[]
  /** a way through them, with its stops */
  trail?: string[]
}

/**
 * Each line runs from the left edge to x 600, then down to y 300 and back, so a colour fills the
 * ground below it. `hills[i]` takes `ridges[i]`, which leaves room for three colours at most.
 */
const ridges = [
  'M0 196 70 142 128 176 214 96 300 168 372 118 452 180 528 134 600 172V300H0z',
  'M0 226 92 176 178 222 262 160 356 226 438 182 520 232 600 198V300H0z',
  'M0 262 120 216 236 256 352 214 476 262 600 228V300H0z',
]
/**
 * The dotted way below is drawn through these same four points, so moving a stop means moving the
 * curve too. A trail may name up to four stops; a fifth would find no point to unpack.
 */
const stops = [
  [64, 268],
  [208, 236],
  [330, 204],
  [472, 160],
]

export function drawLandscape({ sky, sun, hills, trail = [] }: Landscape) {
  // Later shapes cover earlier ones, so the farthest hill has to come first.
  const layers = hills.map((colour, i) => `<path fill="${colour}" d="${ridges[i]}"/>`).join('')
  const marks = trail.map((name, i) => {
    const [x, y] = stops[i]!
    return `<circle cx="${x}" cy="${y}" r="7" fill="#fff" stroke="#e07a4d" stroke-width="4"/>
<text x="${x}" y="${y! - 16}" text-anchor="middle" font-size="19" font-weight="600" fill="#2b2f36" stroke="#fff"
  stroke-width="4" paint-order="stroke" font-family="sans-serif">${name}</text>`
  })
  // Dashes of 2 with round ends and gaps of 11 come out as a row of dots. The curve is drawn
  // whole, however few stops are named.
  const way = `<path d="M64 268C120 260 150 244 208 236S290 220 330 204 420 176 472 160" fill="none" stroke="#e07a4d"
  stroke-width="5" stroke-linecap="round" stroke-dasharray="2 11"/>`
  return `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="300" viewBox="0 0 600 300">
<defs><linearGradient id="s" x2="0" y2="1"><stop stop-color="${sky[0]}"/><stop offset="1" stop-color="${sky[1]}"/></linearGradient></defs>
<rect width="600" height="300" fill="url(#s)"/><circle cx="452" cy="78" r="34" fill="${sun}"/>
${layers}${trail.length ? way : ''}${marks.join('')}
</svg>`
}

/**
 * Where land meets water. The hills are drawn 300 high, so `land` moves them down by 180 to end
 * here.
 */
const SHORE = 480

/** A cover as high as a phone: what matters lies in its upper third, most of it behind words and buttons. */
export function drawCover({ sky, sun, hills }: Landscape) {
  // Its colour also serves the fade on the water and the bank at the bottom, so `hills` must not
  // be empty.
  const nearest = hills.at(-1)!
  const layers = hills.map((colour, i) => `<path fill="${colour}" d="${ridges[i]}"/>`).join('')
  const land = `<g transform="translate(0 ${SHORE - 300})">${layers}</g>`
  const gradient = (id: string, from: string, to: string, opacity = 1) =>
    `<linearGradient id="${id}" x2="0" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}" stop-opacity="${opacity}"/></linearGradient>`
  // Four strokes of light on the water: the first starts at 500, 746 and is 64 long, the second at
  // 488, 810 and 90 long.
  const glitter = [96, 160, 236, 330].map(
    (y, i) => `M${500 - i * 12} ${SHORE + 170 + y}h${64 + (i % 2) * 34 - i * 8}`,
  )
  // The reflection maps y to 960 - y: the shore at 480 stays in place, and a summit at 276 shows
  // up again at 684.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="1300" viewBox="0 0 600 1300">
<defs>${gradient('s', sky[0], sky[1])}${gradient('w', sky[1], sky[0])}${gradient('d', nearest, nearest, 0)}
<radialGradient id="g" color="${sun}"><stop stop-color="currentColor"/><stop offset=".5" stop-color="currentColor" stop-opacity=".35"/><stop offset="1" stop-color="currentColor" stop-opacity="0"/></radialGradient></defs>
<rect width="600" height="${SHORE}" fill="url(#s)"/><circle cx="524" cy="148" r="130" fill="url(#g)"/>
${land}<rect y="${SHORE}" width="600" height="${1300 - SHORE}" fill="url(#w)"/>
<g opacity=".4" transform="matrix(1 0 0 -1 0 ${2 * SHORE})">${land}</g>
<rect y="${SHORE - 1}" width="600" height="300" fill="url(#d)"/>
<path d="${glitter.join('')}" stroke="${sun}" stroke-width="7" stroke-linecap="round" opacity=".7"/>
<path fill="${nearest}" d="M0 1130C110 1090 220 1120 330 1168S520 1230 600 1216V1300H0z"/>
</svg>`
}
