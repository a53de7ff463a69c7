/*
 * Draws still lifes and a rainy window as SVG strings, from small helpers for petals, leaves,
 * dishes and scattered bits. A drawing function first builds lists of shapes and then joins them
 * from back to front, since later shapes cover earlier ones. Scatter comes from dice, and the seed
 * numbers keep one set of rolls apart from another. Gradients, filters and clips are found by id,
 * so a helper that refers to one relies on its caller to define it in the same drawing. Only
 * window changes with time.
 */
import { dice } from './mountains.ts'

// What people photograph between the mountains: flowers, tables, windows.

const turn = (degrees: number, x: number, y: number) => `rotate(${degrees} ${x} ${y})`

/** A flower seen from above, of rings of petals. */
function flower(x: number, y: number, size: number, [outer, inner, heart]: string[], seed: number) {
  // A petal is placed straight above the centre of the flower and then turned about that centre,
  // not its own, which spreads the ring. Nine petals stand 40 degrees apart.
  const ring = (count: number, far: number, length: number, colour: string, from: number) =>
    Array.from(
      { length: count },
      (_, i) =>
        `<ellipse cx="${x}" cy="${y - size * far}" rx="${size * length * 0.62}" ry="${size * length}" transform="${turn((360 / count) * i + from, x, y)}" fill="${colour}" stroke="#000" stroke-opacity=".06" stroke-width="2"/>`,
    ).join('')
  // One random start angle per flower keeps neighbours from looking stamped. The inner ring is
  // turned 20 degrees further.
  const from = dice(seed, 3) * 60
  // The heart goes on last to hide where the petals meet. The outer ring reaches 1.04 times the
  // size and the inner one 0.7, so a flower of size 50 spreads 52 from its centre.
  return `${ring(9, 0.62, 0.42, outer!, from)}${ring(7, 0.36, 0.34, inner!, from + 20)}<circle cx="${x}" cy="${y}" r="${size * 0.24}" fill="${heart}"/>`
}

/**
 * The point x, y is the foot of the leaf; it grows straight up and is then turned about the foot,
 * clockwise for positive angles. The minus signs written into the path also separate the numbers,
 * so length has to be positive.
 */
const leaf = (x: number, y: number, length: number, angle: number, colour: string) =>
  `<path d="M${x} ${y}q${length * 0.28}-${length * 0.5} 0-${length}q${-length * 0.28} ${length * 0.5} 0 ${length}Z" transform="${turn(angle, x, y)}" fill="${colour}"/>`

/**
 * Runs from top to bottom. It only defines the gradient; the caller has to fill with the same id.
 */
const shade = (id: string, from: string, to: string) =>
  `<linearGradient id="${id}" x2="0" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`

/**
 * The order is outer petals, inner petals, heart, as flower takes them apart.
 */
const roses = [
  ['#F6D6C9', '#F0B9A6', '#D98D77'],
  ['#FFF1E4', '#FBDDC4', '#E9B98F'],
  ['#F7C4CF', '#EE9FB2', '#CF6D88'],
]

/** A bunch in paper, held against the wall of the shop. */
export function bouquet() {
  const greens = ['#7FA388', '#5F8A6D', '#9DB9A0']
  // The leaves fan out from one point, from -82 degrees for the first to 83 for the last in steps
  // of 5. The rose at 452, 590 later covers that point.
  const leaves = Array.from({ length: 34 }, (_, i) =>
    leaf(450, 640, 300 + dice(i, 4) * 190, -82 + i * 5, greens[i % 3]!),
  )
  // Each row holds x, y and size. Later flowers overlap earlier ones, so the lowest comes last and
  // sits in front.
  const places = [
    [450, 300, 96],
    [300, 350, 86],
    [600, 345, 88],
    [375, 465, 98],
    [535, 475, 94],
    [235, 480, 70],
    [668, 490, 72],
    [452, 590, 84],
  ]
  // Small white blossoms are painted before the roses and show only where these leave gaps.
  const small = Array.from({ length: 22 }, (_, i) => {
    const [x, y] = [210 + dice(i, 8) * 480, 210 + dice(i, 9) * 330]
    return `<circle cx="${x}" cy="${y}" r="17" fill="#fff"/><circle cx="${x}" cy="${y}" r="7" fill="#F2C14E"/>`
  })
  // The front of the paper follows the flowers so that it covers their lower parts, and the ribbon
  // follows the paper.
  return `${shade('wall', '#EFE7DC', '#D9CBB9')}<rect width="900" height="1200" fill="url(#wall)"/>
    <path d="M0 1010h900v190H0Z" fill="#B98F68"/><path d="M0 1010h900" stroke="#9C7450" stroke-width="8"/>
    <ellipse cx="470" cy="1092" rx="210" ry="26" fill="#000" opacity=".16"/>
    ${leaves.join('')}${small.join('')}${places.map(([x, y, size], i) => flower(x!, y!, size!, roses[i % 3]!, i)).join('')}
    <path d="M190 560Q450 760 712 556L520 1090H392Z" fill="#E9D9C3"/><path d="M190 560Q450 760 712 556L560 800 392 1090Z" fill="#F5EADA"/>
    <path d="M352 880q100 44 208-4l-10 42q-92 36-186 4Z" fill="#C9677C"/><path d="M450 906l-66 120M462 906l58 126" stroke="#C9677C" stroke-width="20" stroke-linecap="round"/>`
}

/** Buckets full of one kind each, on a morning at the shop. */
export function flowerShop() {
  const kinds = [
    ['#F3B6C4', '#E88CA2', '#F9E0A6'],
    ['#FFE08A', '#F6C453', '#B97A2B'],
    ['#C9B8F0', '#A58CE0', '#F7E9A8'],
    ['#FFFFFF', '#F1ECE4', '#E8C25A'],
  ]
  const buckets = kinds.map((colours, i) => {
    // Buckets stand 290 apart and are 224 wide at the rim, which leaves 66 between them.
    const x = 165 + i * 290
    // Fifteen heads fill three rows of five, the lower rows in front. Head 7 is column 2 of row 1,
    // so before its random shift it sits at x - 1, y 446. Seeds i and i + 4 never meet with four
    // buckets, so the shift sideways and the lift use different rolls.
    const heads = Array.from({ length: 15 }, (_, j) =>
      flower(
        x - 105 + (j % 5) * 52 + dice(j, i) * 18,
        380 + Math.floor(j / 5) * 66 - dice(j, i + 4) * 26,
        50,
        colours,
        j,
      ),
    )
    // Nine leaves spread evenly from -56 to 56 degrees. They start at y 640, below the rim at 570,
    // so the bucket painted after them hides their feet.
    const leaves = Array.from({ length: 9 }, (_, j) => leaf(x, 640, 300, -56 + j * 14, '#6E9A76'))
    return `${leaves.join('')}${heads.join('')}<path d="M${x - 112} 570h224l-26 232h-172Z" fill="${['#8FA6B8', '#6F8DA3'][i % 2]}"/><path d="M${x - 112} 570h224l-3 26h-218Z" fill="#fff" opacity=".35"/>`
  })
  return `${shade('wall', '#F8EFE2', '#E7D6BF')}<rect width="1200" height="900" fill="url(#wall)"/>
    <path d="M90 60h300v210H90ZM460 60h300v210H460ZM830 60h280v210H830Z" fill="#CFE6EE" stroke="#A67C54" stroke-width="14"/>
    <path d="M0 770h1200v130H0Z" fill="#B58A62"/>${buckets.join('')}`
}

/**
 * The filling is finished markup in the coordinates of the whole picture, so the caller has to
 * draw it around the same x and y.
 */
const dish = (x: number, y: number, size: number, filling: string) =>
  `<ellipse cx="${x + 8}" cy="${y + 14}" rx="${size}" ry="${size}" fill="#000" opacity=".2"/><circle cx="${x}" cy="${y}" r="${size}" fill="#FBFBF8"/><circle cx="${x}" cy="${y}" r="${size * 0.8}" fill="#E9EDF0"/>${filling}`

/**
 * Reach limits the centres of the pieces, which can stick out by up to 0.24 of it. The seed and
 * the next two are used, for direction, distance and turn.
 */
const bits = (x: number, y: number, reach: number, colours: string[], seed: number, count = 26) =>
  Array.from({ length: count }, (_, i) => {
    const angle = dice(i, seed) * 6.3
    // As the root favours larger distances, the pieces cover the disc evenly instead of heaping up
    // in the middle.
    const far = Math.sqrt(dice(i, seed + 1)) * reach
    const [cx, cy] = [x + Math.cos(angle) * far, y + Math.sin(angle) * far]
    return `<ellipse cx="${cx}" cy="${cy}" rx="${reach * 0.24}" ry="${reach * 0.13}" transform="${turn(dice(i, seed + 2) * 180, cx, cy)}" fill="${colours[i % colours.length]}"/>`
  }).join('')

/** Friends' dinner from above, the copper pot in the middle. */
export function table() {
  const slices = ['#E79A96', '#D87670', '#F3C2BC']
  const greens = ['#6FA35B', '#8DBE6C', '#4F8345']
  // The filter named here is defined in the markup of table below. Its region is widened there
  // because the default margin is a tenth of the shape's box, which would cut the blur off such
  // narrow wisps.
  const steam = Array.from(
    { length: 5 },
    (_, i) =>
      `<path d="M${520 + i * 40} 430q34-50 0-100t0-100" fill="none" stroke="#fff" stroke-width="22" stroke-linecap="round" opacity=".3" filter="url(#soft)"/>`,
  )
  const sticks = (x: number, y: number, angle: number) =>
    `<g transform="${turn(angle, x, y)}"><path d="M${x} ${y}h230M${x} ${y + 18}h230" stroke="#7A4A2B" stroke-width="9" stroke-linecap="round"/></g>`
  // The food in the pot is scattered over the full disc, and the chimney circles are painted
  // afterwards to cover the middle. Steam comes last so that it veils what lies beneath.
  return `<filter id="soft" x="-80%" width="260%"><feGaussianBlur stdDeviation="10"/></filter>
    <rect width="1200" height="900" fill="#8A5635"/>${Array.from({ length: 7 }, (_, i) => `<path d="M0 ${i * 150}h1200" stroke="#744527" stroke-width="6"/>`).join('')}
    <ellipse cx="612" cy="466" rx="238" ry="238" fill="#000" opacity=".25"/><circle cx="600" cy="450" r="236" fill="#C98545"/><circle cx="600" cy="450" r="208" fill="#F2D6A6"/>
    ${bits(600, 450, 180, ['#E79A96', '#7FAF5B', '#F7EBC8', '#D87670', '#B35A3A'], 5, 44)}<circle cx="600" cy="450" r="78" fill="#A8662F"/><circle cx="600" cy="450" r="54" fill="#3B2418"/><circle cx="600" cy="450" r="36" fill="#F08A3C"/>
    ${dish(210, 210, 138, bits(210, 210, 92, slices, 11))}${dish(1000, 220, 132, bits(1000, 220, 88, greens, 12))}
    ${dish(200, 690, 130, bits(200, 690, 86, ['#FFF7E4', '#F4E3BC'], 13))}${dish(1010, 690, 140, bits(1010, 690, 94, ['#E8B04A', '#D99032', '#F3CF7C'], 14))}
    ${dish(600, 112, 68, '<circle cx="600" cy="112" r="46" fill="#B9814A"/>')}${dish(600, 800, 68, '<circle cx="600" cy="800" r="46" fill="#8E3B2A"/>')}
    ${sticks(330, 340, 28)}${sticks(740, 640, -16)}${steam.join('')}`
}

/** A bowl of noodles. */
export function noodles() {
  const strands = Array.from({ length: 44 }, (_, i) => {
    // Strands run from y 225 to 698 and from x 200 to 700, past the round clip of radius 222 about
    // 450, 450, so no loose ends show in the bowl.
    const y = 225 + i * 11
    const bend = dice(i, 7) * 70 - 35
    return `<path d="M200 ${y}Q${380 + dice(i, 3) * 140} ${y + bend} 700 ${y + 4}" fill="none" stroke="${['#F7DDA0', '#EFCB82', '#FBE8BC'][i % 3]}" stroke-width="13" stroke-linecap="round"/>`
  })
  // The clip holds the strands and the toppings; the egg and the chopsticks are drawn after its
  // group and stay whole.
  return `<rect width="900" height="900" fill="#5E7A86"/><path d="M0 0h900v120H0ZM0 780h900v120H0Z" fill="#54707C"/>
    <circle cx="462" cy="474" r="332" fill="#000" opacity=".22"/><circle cx="450" cy="450" r="326" fill="#F9F6EF"/><circle cx="450" cy="450" r="282" fill="#A9532E"/>
    <clipPath id="bowl"><circle cx="450" cy="450" r="222"/></clipPath><g clip-path="url(#bowl)">${strands.join('')}
    ${bits(330, 380, 74, ['#9C4A34', '#83382A', '#B5614A'], 21, 18)}${bits(575, 350, 66, ['#6FA35B', '#8DBE6C', '#4F8345'], 22, 22)}</g>
    <ellipse cx="556" cy="540" rx="84" ry="66" fill="#FFFDF6"/><circle cx="556" cy="538" r="36" fill="#F4A63A"/>
    <path d="M640 150 905 60M660 186 905 108" stroke="#3F2A1D" stroke-width="16" stroke-linecap="round"/>`
}

/** Rain on the window, coffee on the sill; `t` from 0 to 1 lets it fall. */
export function window(width: number, height: number, t = 0) {
  // The lights do not depend on t, so they hold still while the rain falls.
  const lights = Array.from(
    { length: 18 },
    (_, i) =>
      `<circle cx="${dice(i, 31) * 360}" cy="${150 + dice(i, 32) * 260}" r="${12 + dice(i, 33) * 22}" fill="${['#F9C36B', '#F28B82', '#9CC7E8', '#FBE6B0'][i % 4]}" opacity=".55" filter="url(#far)"/>`,
  )
  const drops = Array.from({ length: 70 }, (_, i) => {
    // Speed must be a whole number: from t 0 to 1 a drop then makes 1, 2 or 3 full falls and ends
    // where it began. A fraction would make the loop jump. Faster drops are also longer, thicker
    // and less transparent.
    const speed = 1 + Math.floor(dice(i, 41) * 3)
    // The remainder sends a drop back to the top once it reaches the sill at 560. A start of 0.9
    // with speed 2 at t 0.25 gives 1.4, so 0.4 of the way, or y 224.0.
    const y = (((dice(i, 42) + t * speed) % 1) * 560).toFixed(1)
    const x = dice(i, 43) * 360
    return `<path d="M${x} ${y}v${8 + speed * 7}" stroke="#E8F2F8" stroke-width="${1.4 + speed * 0.5}" stroke-linecap="round" opacity="${0.35 + 0.15 * speed}"/>`
  })
  const steam = [0, 1, 2].map((i) => {
    // One full wave over t closes the loop, and the thirds keep the three wisps out of step.
    const sway = Math.sin((t + i / 3) * 6.283) * 10
    return `<path d="M${164 + i * 16} 520q${sway}-26 0-50t0-50" fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round" opacity=".35" filter="url(#far)"/>`
  })
  // The inner viewBox fixes the drawing at 360 by 640 and lets width and height scale it: 900 by
  // 1600 is 2.5 times. Another ratio would leave empty margins.
  return `<svg width="${width}" height="${height}" viewBox="0 0 360 640"><filter id="far"><feGaussianBlur stdDeviation="5"/></filter>
    ${shade('street', '#1F2C47', '#44587A')}<rect width="360" height="640" fill="url(#street)"/>${lights.join('')}${drops.join('')}
    <path d="M176 0h8v560h-8ZM0 250h360v8H0Z" fill="#2A2320"/><path d="M0 560h360v80H0Z" fill="#7B5238"/><path d="M0 560h360v8H0Z" fill="#946848"/>
    ${steam.join('')}<path d="M138 526h88l-9 66q-2 12-14 12h-42q-12 0-14-12Z" fill="#F4EFE6"/><path d="M224 540q30-2 26 24t-33 20" fill="none" stroke="#F4EFE6" stroke-width="9"/><ellipse cx="182" cy="527" rx="44" ry="8" fill="#6A4028"/></svg>`
}
