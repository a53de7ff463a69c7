/** Eyes and mouths that both characters can make. Their face is centred on 120, 122. */
const ink = '#54301F'

/**
 * With no fill set, SVG would paint the area between the ends of an open curve black, so the
 * strokes switch it off here.
 */
const line = (d: string, width = 6, colour = ink) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`
const dot = (x: number, y: number, r: number, colour = ink) =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${colour}"/>`

/**
 * The eyes' centres lie 32 to each side of 120, so a shape mirrored between them stays centred on
 * the face.
 */
const LEFT = 88
const RIGHT = 152
const LEVEL = 118
/**
 * Side is -1 for the left eye and 1 for the right. A shape that multiplies its sideways steps by
 * it comes out mirrored; one that ignores it looks the same in both places, as the glints do.
 */
const both = (eye: (x: number, side: -1 | 1) => string) => eye(LEFT, -1) + eye(RIGHT, 1)

/**
 * The glints must follow the dark disc, or it would cover them. With r at 9, the large one has
 * radius 3 and sits 3 up and to the left, the small one has radius 1.5 and sits 3 down and to the
 * right.
 */
const shining = (x: number, r = 9) =>
  dot(x, LEVEL, r) +
  dot(x - r / 3, LEVEL - r / 3, r / 3, '#fff') +
  dot(x + r / 3, LEVEL + r / 3, r / 6, '#fff')
/**
 * A quadratic curve gets only half way to its control point, so the 17 lifts the middle by 8.5:
 * from 123 at the ends to 114.5.
 */
const arc = (x: number) => line(`M${x - 12} ${LEVEL + 5}q12-17 24 0`)
const white = (x: number, r: number) =>
  `<circle cx="${x}" cy="${LEVEL}" r="${r}" fill="#fff" stroke="${ink}" stroke-width="5"/>`
/**
 * The path is about 20 wide around 0, 0, so size is roughly the width in the picture: 34 gives a
 * scale of 1.7.
 */
export const heart = (x: number, y: number, size: number, colour = '#F4517B') =>
  `<path transform="translate(${x} ${y}) scale(${size / 20})" d="M0 9C-15-1-10-12-4-10-2-9.500-.5-8 0-6 .5-8 2-9.500 4-10 10-12 15-1 0 9Z" fill="${colour}"/>`
export const star = (x: number, y: number, size: number, colour = '#FFC629') =>
  `<path transform="translate(${x} ${y}) scale(${size / 20})" d="M0-10 2.900-3.500 10-2.800 4.700 1.900 6.200 9 0 5.300-6.200 9-4.700 1.900-10-2.800-2.900-3.500Z" fill="${colour}" stroke="${colour}" stroke-width="2" stroke-linejoin="round"/>`

/**
 * Each value is finished SVG, made once when the module loads. In tight, the left eye runs from
 * 78, 108 to 97, 118 and back to 78, 128, and the right one mirrors it from 162, so both point at
 * the nose. Wink does without the pairing helper because its two eyes differ.
 */
export const eyes = {
  dots: both((x) => shining(x, 8)),
  big: both((x) => shining(x, 14)),
  moved: both((x) => shining(x, 15) + line(`M${x - 13} ${LEVEL + 15}q13 8 26 0`, 5, '#7CC4F5')),
  happy: both(arc),
  closed: both((x) => line(`M${x - 12} ${LEVEL - 3}q12 13 24 0`)),
  tight: both((x, side) => line(`M${x + 10 * side} ${LEVEL - 10}l${-19 * side} 10 ${19 * side} 10`)),
  wide: both((x) => white(x, 17) + dot(x, LEVEL, 5)),
  tiny: both((x) => white(x, 13) + dot(x, LEVEL, 2.5)),
  aside: both((x) => white(x, 14) + dot(x + 7, LEVEL + 1, 6)),
  up: both((x) => white(x, 15) + dot(x + 2, LEVEL - 9, 6)),
  bored: both(
    (x) =>
      `${line(`M${x - 14} ${LEVEL - 3}h28`)}<path d="M${x - 8} ${LEVEL - 2}a8 9 0 0 0 16 0Z" fill="${ink}"/>`,
  ),
  lines: both((x) => line(`M${x - 12} ${LEVEL}h24`)),
  wink: shining(LEFT, 10) + line(`M${RIGHT + 11} ${LEVEL - 9}l-21 9 21 9`),
  hearts: both((x) => heart(x, LEVEL, 34)),
  stars: both((x) => star(x, LEVEL, 30)),
  angry: both((x, side) => shining(x, 9) + line(`M${x + 15 * side} ${LEVEL - 21}l${-27 * side} 11`, 7)),
  fierce: both(
    (x, side) =>
      `<path d="M${x + 15 * side} ${LEVEL - 13}l${-29 * side} 11q${5 * side} 14 ${17 * side} 13 ${12 * side}-3 ${12 * side}-24Z" fill="#fff" stroke="${ink}" stroke-width="5" stroke-linejoin="round"/>${dot(x + side, LEVEL + 2, 4)}`,
  ),
  sad: both(
    (x, side) => shining(x, 11) + line(`M${x - 13 * side} ${LEVEL - 25}q${12 * side} 2 ${23 * side} 9`, 5),
  ),
  shades: `<path d="M62 104h116M66 104h48c0 21-7 29-24 29s-24-9-24-29ZM126 104h48c0 20-7 29-24 29s-24-8-24-29Z" fill="#2D2A3A" stroke="#2D2A3A" stroke-width="6" stroke-linejoin="round"/><path d="M78 110l-6 12M138 110l-6 12" stroke="#fff" stroke-width="5" stroke-linecap="round" opacity=".7"/>`,
  dizzy: both((x) => line(`M${x} ${LEVEL}a3 3 0 0 1 5 3 8 8 0 0 1-14-2 12 12 0 0 1 21-6`, 4.5)),
}

/**
 * Width is half the mouth. A cubic curve reaches three quarters of its control height, so the
 * factor 1.3 makes the depth nearly the height: 20 gives 26, and 26 gives 19.5. Width must be
 * above zero, since the minus sign before it is part of the text.
 */
const open = (width: number, height: number, y = 134) =>
  `<path d="M${120 - width} ${y}h${width * 2}c0 ${height * 1.3}-${width * 2} ${height * 1.3}-${width * 2} 0Z" fill="#9C2F35" stroke="${ink}" stroke-width="5" stroke-linejoin="round"/><ellipse cx="120" cy="${y + height * 0.75}" rx="${width * 0.5}" ry="${height * 0.2}" fill="#FF8B8B"/>`

/**
 * Inside this literal, a call to open reaches the function above and not the key of the same name.
 */
export const mouths = {
  cat: line('M105 132q0 10 8 10 7 0 7-8 0 8 7 8 8 0 8-10', 5),
  smile: line('M106 134q14 13 28 0'),
  open: open(16, 20),
  laugh: open(25, 30, 131),
  round: `<ellipse cx="120" cy="143" rx="8" ry="10" fill="#9C2F35" stroke="${ink}" stroke-width="5"/>`,
  gasp: `<ellipse cx="120" cy="150" rx="14" ry="19" fill="#9C2F35" stroke="${ink}" stroke-width="5"/><ellipse cx="120" cy="160" rx="8" ry="6" fill="#FF8B8B"/>`,
  frown: line('M107 145q13-13 26 0'),
  cry: `<path d="M98 152c2-26 42-26 44 0q-22 9-44 0Z" fill="#9C2F35" stroke="${ink}" stroke-width="5" stroke-linejoin="round"/>`,
  flat: line('M108 140h24'),
  wave: line('M102 141q6-8 12 0t12 0 12 0', 5),
  pout: line('M114 132q11 1 7 6-3 3-7 3 8 0 8 6-2 6-10 4', 5),
  teeth: `<path d="M98 132h44q-3 22-22 22t-22-22Z" fill="#fff" stroke="${ink}" stroke-width="5" stroke-linejoin="round"/><path d="M102 142h36M113 133v19M127 133v19" stroke="${ink}" stroke-width="3"/>`,
  tongue: `${line('M104 133q16 12 32 0')}<path d="M118 139h15v9a7.500 7.500 0 0 1-15 0Z" fill="#FF8B8B" stroke="${ink}" stroke-width="4.500"/>`,
  smirk: line('M107 138q17 8 27-6'),
  full: `<ellipse cx="120" cy="140" rx="9" ry="6" fill="${ink}"/>`,
  none: '',
}

/**
 * The cheeks lie 54 to each side of 120. The strong form is less transparent and lays two short
 * strokes over each cheek.
 */
export const blush = (strong = false) =>
  `<g fill="#FF6F6F" opacity="${strong ? 0.75 : 0.4}"><ellipse cx="66" cy="140" rx="13" ry="8"/><ellipse cx="174" cy="140" rx="13" ry="8"/></g>${strong ? line('M60 143l5-7M68 143l5-7M167 143l5-7M175 143l5-7', 3, '#D9484F') : ''}`
