/*
 * Makes the SVG pieces that go in front of a character or behind it. Each one ends up as a string,
 * so callers join them with a plus, and what comes later covers what came before. Some have fixed
 * places in the picture; others are drawn around 0, 0 and moved into place by a shared helper.
 * Those that can move take a number and keep no state, so equal numbers give equal drawings.
 */
import { heart, star } from './face.ts'

/** What stands around the characters, or what they hold. */
const ink = '#54301F'
/**
 * Goes on a single shape or on a group, whose children inherit it and may override parts, as the
 * cake's candles do.
 */
const edge = `stroke="${ink}" stroke-width="5" stroke-linejoin="round" stroke-linecap="round"`
/**
 * SVG applies these from right to left: scale, turn, then move. The drawing must therefore be
 * centred on 0, 0, or turning would swing it away from its place. The tip of a drop at 0, -14 with
 * size 1.2, turned by 16 and placed at 200, 76, lands near 204.6, 59.8. The outline is scaled
 * along with the rest.
 */
const at = (x: number, y: number, drawing: string, turned = 0, scale = 1) =>
  `<g transform="translate(${x} ${y}) rotate(${turned}) scale(${scale})">${drawing}</g>`

/**
 * The x is the middle of the text and y its baseline; it turns around that point. The text goes
 * into the markup as it stands, so it must not hold a bare ampersand or angle bracket.
 */
export const sign = (text: string, x: number, y: number, size = 40, colour = ink, turned = 0) =>
  at(
    x,
    y,
    `<text font-family="ZCOOL KuaiLe" font-size="${size}" text-anchor="middle" fill="${colour}" stroke="#fff" stroke-width="6" stroke-linejoin="round" paint-order="stroke">${text}</text>`,
    turned,
  )

/**
 * About 20 wide and 30 high at size 1. Size comes before the turn here, the other way round from
 * the helper it calls.
 */
export const drop = (x: number, y: number, size = 1, turned = 0) =>
  at(
    x,
    y,
    `<path d="M0-14c7 10 10 15 10 20a10 10 0 0 1-20 0c0-5 3-10 10-20Z" fill="#7CC9F8" ${edge}/>`,
    turned,
    size,
  )

/** Tears that run down both cheeks; `flow` from 0 to 1 lets them run. */
export function tears(flow = 0) {
  // The side only changes how far the stream drifts: the left one's outer edge goes from 78 to 68,
  // the right one's inner edge from 146 to 144. The flow moves just the white dashes, by up to 12.
  // The lowest then ends at 177, still inside the stream, which reaches 188.
  const run = (x: number, side: number) =>
    `<path d="M${x - 8} 126c-2 20-4 40-${side > 0 ? 2 : 10} 62h${18}c4-22 4-42 2-62Z" fill="#7CC9F8" opacity=".95"/><path d="M${x - 1} ${134 + 12 * flow}v9M${x + 1} ${156 + 12 * flow}v9" stroke="#fff" stroke-width="4" stroke-linecap="round"/>`
  return run(86, -1) + run(154, 1)
}
export const puddle =
  '<ellipse cx="120" cy="194" rx="104" ry="13" fill="#7CC9F8"/><ellipse cx="92" cy="194" rx="26" ry="4" fill="#C9EAFD"/>'

/**
 * The upper pair climbs by 10 and the lower by 8, so they don't move as one block. Still stickers
 * use the default 0.
 */
export const hearts = (t = 0) =>
  heart(34, 66 - 10 * t, 26) +
  heart(208, 52 - 10 * t, 32) +
  heart(26, 116 - 8 * t, 16, '#FF8FAB') +
  heart(216, 100 - 8 * t, 17, '#FF8FAB')
export const sparkles = star(32, 62, 24) + star(210, 52, 30) + star(24, 116, 14) + star(218, 104, 16)

/**
 * Four bent strokes, mirrored both ways around 0, 0, so it has to be placed before use.
 */
const vein =
  '<path d="M-4-15q1 10-11 11M4-15q-1 10 11 11M-4 15q1-10-11-11M4 15q-1-10 11-11" fill="none" stroke="#E5383B" stroke-width="6" stroke-linecap="round"/>'
export const anger = (x = 192, y = 58, size = 1.1) => at(x, y, vein, 10, size)
/**
 * Only the first point of each puff is absolute and everything after it is relative, so changing
 * that one height lifts the whole puff, by up to 6.
 */
export const steam = (t = 0) =>
  `<g fill="#fff" ${edge}><path d="M28 ${78 - 6 * t}a11 11 0 0 1 4-20 13 13 0 0 1 24 4 9 9 0 0 1 0 16Z"/><path d="M184 ${78 - 6 * t}a11 11 0 0 1 4-20 13 13 0 0 1 24 4 9 9 0 0 1 0 16Z"/></g>`
/** Tongues of fire all around; they flicker with `t` from -1 to 1. */
export function fire(t = 0) {
  // One closed path with a flame for each height. The base at 262 lies below the picture even
  // after the character group is shrunk: 262 * 0.935 - 3 is about 242, so the flat bottom never
  // shows.
  const tongues = (heights: number[], width: number, from: number) =>
    `M${from} 262` +
    heights
      .map((height, i) => {
        // Neighbours move against each other. At t = 1 the first outer flame shrinks from 160 to
        // 152 while the second grows from 214 to 222. The result must stay above zero, because the
        // path text puts a minus sign right before it.
        const top = height + (i % 2 ? 8 : -8) * t
        // The first curve climbs to the tip at 0.45 of the width, the second comes down over the
        // other 0.55. Each flame therefore ends at base height exactly one width further on, where
        // the next begins.
        return `c${-width * 0.1}-${top * 0.5} ${width * 0.3}-${top * 0.6} ${width * 0.45}-${top} ${width * 0.5} ${top * 0.3} ${width * 0.65} ${top * 0.6} ${width * 0.55} ${top}`
      })
      .join('') +
    'Z'
  // Six flames of 40 from 0 and six of 36 from 12 are both centred on 120. Yellow comes second, so
  // that orange is left as a rim.
  return `<path d="${tongues([160, 214, 250, 242, 210, 164], 40, 0)}" fill="#FF7A2F"/><path d="${tongues([130, 174, 214, 206, 168, 126], 36, 12)}" fill="#FFC93C"/>`
}

/**
 * Confetti picks from these by the remainder of 5, so that number has to follow the length of the
 * list.
 */
const colours = ['#F4517B', '#FFC629', '#4BB7F0', '#48C78E', '#A875F0']
/** Falls as `t` goes from 0 to 1, and begins anew. */
export const confetti = (t = 0) =>
  Array.from({ length: 22 }, (_, i) => {
    // Scattered by remainders instead of chance, because each piece must keep its column from
    // frame to frame. The first ones stand at 12, 79, 146, 213 and 62.
    const x = 12 + ((i * 67) % 218)
    // Wraps at 200. Piece 3 starts at 159, is at 59 after half the loop and back at 159 at its
    // end, so the fall has no seam.
    const y = (((i * 53) % 200) + 200 * t) % 200
    // Half a turn per loop is enough: a rectangle looks almost the same upside down, so the
    // restart hardly shows.
    return at(
      x,
      y,
      `<rect x="-5" y="-3" width="10" height="7" rx="2" fill="${colours[i % 5]}"/>`,
      i * 40 + 180 * t,
    )
  }).join('')

const note = `<path d="M0 0v-24l16-5v22" fill="none" stroke="${ink}" stroke-width="5" stroke-linejoin="round"/><ellipse cx="-5" cy="1" rx="7" ry="5" fill="${ink}"/><ellipse cx="11" cy="-6" rx="7" ry="5" fill="${ink}"/>`
/**
 * One note rises by 8 while the other sinks by 8.
 */
export const notes = (t = 0) => at(30, 72 - 8 * t, note, -10) + at(206, 58 + 8 * t, note, 12)

/**
 * The crescent is a large arc of radius 27 closed by a flatter one of 31 that cuts back through
 * it.
 */
export const moon = `<path d="M196 22a27 27 0 1 0 24 40 31 31 0 0 1-24-40Z" fill="#FFD75E" ${edge}/>${star(40, 44, 15)}${star(70, 22, 9)}${star(152, 22, 9)}`
/**
 * Higher letters are larger, from 26 to 40, so they seem to float up and away.
 */
export const zzz =
  sign('z', 42, 72, 26, '#5B6BB5') + sign('z', 28, 50, 34, '#5B6BB5') + sign('Z', 44, 24, 40, '#5B6BB5')
/**
 * The slanted rays run from 24 to 17 on both axes. As 17 times the root of 2 is about 24, they
 * begin and end as far from the middle as the straight ones.
 */
export const sun = `<g transform="translate(202 46)"><path d="M0-34v10M0 24v10M-34 0h10M24 0h10M-24-24l7 7M17 17l7 7M-24 24l7-7M17-17l7-7" stroke="#FF9F1C" stroke-width="6" stroke-linecap="round"/><circle r="17" fill="#FFC93C" ${edge}/></g>`
/**
 * The brim is one curve stroked twice: 20 wide in ink, then 10 in white, which leaves an outline
 * of 5 on each side. The chopsticks, the stick and the drumstick's bone are outlined in the same
 * way.
 */
export const nightcap = `<path d="M62 70c10-42 50-60 88-46 26 10 36 24 48 44-8 6-18 4-24-4-4 14-2 20 2 24-38-18-76-22-114-18Z" fill="#6E83D9" ${edge}/><path d="M54 78c34-16 92-10 128 10" fill="none" stroke="${ink}" stroke-width="20" stroke-linecap="round"/><path d="M54 78c34-16 92-10 128 10" fill="none" stroke="#fff" stroke-width="10" stroke-linecap="round"/><circle cx="198" cy="72" r="11" fill="#fff" ${edge}/>`
export const headband = `<path d="M190 94l26-14 1 15 15 9-34 4Z" fill="#4B7BE5" ${edge}/><path d="M46 92q74-27 148 0l-4 18q-70-25-140 0Z" fill="#4B7BE5" ${edge}/>${star(120, 84, 15, '#fff')}`
export const partyHat = `<path d="M92 62L124 2l26 62q-28-12-58-2Z" fill="#F4517B" ${edge}/><path d="M104 42l40-4M112 24l22-2" stroke="#FFE28A" stroke-width="7"/><circle cx="124" cy="4" r="9" fill="#FFC629" ${edge}/>`

/**
 * Drawn at full size and then shrunk: the middle at 120 stays near 120.6 and the bottom at 200
 * comes to 198. Six scallops of 18 make up the 108 of the cake's width.
 */
export const cake = `<g transform="translate(33 52) scale(.73)"><g ${edge}><path d="M66 200v-34q0-8 8-8h92q8 0 8 8v34Z" fill="#FFF3E0"/><path d="M66 172q9 12 18 0 9 12 18 0 9 12 18 0 9 12 18 0 9 12 18 0 9 12 18 0v-8q0-8-8-8H74q-8 0-8 8Z" fill="#FF8FAB"/><path d="M96 156v-18M120 156v-18M144 156v-18" stroke="#4BB7F0" stroke-width="7"/></g><g fill="#FFB020"><ellipse cx="96" cy="130" rx="5" ry="8"/><ellipse cx="120" cy="130" rx="5" ry="8"/><ellipse cx="144" cy="130" rx="5" ry="8"/></g></g>`
/**
 * Handle, glass, foam, in that order: the glass hides the ends of the handle and the foam hides
 * the rim.
 */
export const mug = (x: number, y: number, turned = 0) =>
  at(
    x,
    y,
    `<path d="M18-10h9q8 0 8 9v8q0 9-8 9h-9" fill="none" ${edge}/><path d="M-20-20h40v40q0 6-6 6h-28q-6 0-6-6Z" fill="#FFC93C" ${edge}/><path d="M-22-16c-6-14 8-18 12-12 4-10 18-10 20 0 8-6 18 2 12 12Z" fill="#fff" ${edge}/><path d="M-8-4v18M6-4v18" stroke="#FFE9A8" stroke-width="5"/>`,
    turned,
  )
/**
 * After scaling and turning, the bent end of the straw lands near 133, 131, just beside the mouth.
 * Cup and lid come after the straw and cover its lower end.
 */
export const milkTea = at(
  158,
  166,
  `<path d="M4-34v-22l-38 18" fill="none" stroke="#F4517B" stroke-width="8" stroke-linecap="round" stroke-linejoin="round"/><path d="M-24-32h48l-6 70q-1 6-7 6h-22q-6 0-7-6Z" fill="#E8B98A" ${edge}/><path d="M-28-38h56v10h-56Z" fill="#fff" ${edge}/><g fill="${ink}"><circle cx="-9" cy="34" r="5"/><circle cx="3" cy="36" r="5"/><circle cx="12" cy="28" r="5"/><circle cx="-3" cy="25" r="5"/><circle cx="-12" cy="22" r="5"/></g>`,
  6,
  0.85,
)
/** Heaped with rice; less of it the larger `eaten` is. */
export const bowl = (x = 120, y = 172, eaten = 0) =>
  at(
    x,
    y,
    `<path d="M-36-4c0-${34 - 14 * eaten} 72-${34 - 14 * eaten} 72 0Z" fill="#fff" ${edge}/><path d="M-44-6h88q-2 36-30 38h-28q-28-2-30-38Z" fill="#4F86E8" ${edge}/><path d="M-30 8h60" stroke="#fff" stroke-width="5" stroke-dasharray="8 8"/>`,
  )
export const chopsticks = (x: number, y: number, turned = 0) =>
  at(
    x,
    y,
    `<path d="M-5 24L0-34M5 24L7-34" stroke="${ink}" stroke-width="10" stroke-linecap="round"/><path d="M-5 24L0-34M5 24L7-34" stroke="#E07F25" stroke-width="4" stroke-linecap="round"/>`,
    turned,
  )
export const drumstick = at(
  168,
  152,
  `<path d="M6 14l22 24" stroke="${ink}" stroke-width="17" stroke-linecap="round"/><path d="M6 14l22 24" stroke="#fff" stroke-width="8" stroke-linecap="round"/><path d="M-26-22c14-14 38-4 40 14 2 14-6 24-18 22-20-4-34-22-22-36Z" fill="#C96A2B" ${edge}/><path d="M-16-14q8-8 18-2" fill="none" stroke="#F2AE72" stroke-width="5" stroke-linecap="round"/>`,
)
/**
 * The bite is a pale patch painted over the flesh, not a hole, so it won't show what lies behind.
 */
export const melon = at(
  120,
  164,
  `<path d="M-50-14h100a50 46 0 0 1-100 0Z" fill="#3FA866" ${edge}/><path d="M-40-13h80a40 35 0 0 1-80 0Z" fill="#FF5F6D"/><g fill="${ink}"><ellipse cx="-18" cy="-2" rx="3" ry="5"/><ellipse cx="2" cy="6" rx="3" ry="5"/><ellipse cx="20" cy="-3" rx="3" ry="5"/></g><path d="M-12-17a11 9 0 0 0 22 0Z" fill="#FFF0DA"/>`,
)
export const redPacket = (x: number, y: number, turned = 0) =>
  at(
    x,
    y,
    `<rect x="-21" y="-29" width="42" height="58" rx="6" fill="#E5383B" ${edge}/><path d="M-19-10q19 16 38 0" fill="none" stroke="#FFC93C" stroke-width="5"/><circle cy="0" r="8" fill="#FFC93C"/>`,
    turned,
  )
/**
 * The height is fixed at 36 because the cord reaches 40 up from there, past the upper edge, so the
 * lantern seems to hang from outside the picture.
 */
export const lantern = (x: number) =>
  at(
    x,
    36,
    `<path d="M0-40v18M0 22v22" stroke="#FFC93C" stroke-width="5"/><ellipse rx="23" ry="20" fill="#E5383B" ${edge}/><path d="M-9-18q-7 18 0 36M9-18q7 18 0 36" fill="none" stroke="#FF8A7A" stroke-width="4"/><path d="M-10-21h20M-10 21h20" stroke="#FFC93C" stroke-width="7" stroke-linecap="round"/>`,
  )
/**
 * Runs from -20 to 270 and down to 280, since the shrunken character group would otherwise leave a
 * strip uncovered at the sides and the bottom. The snow starts at the same two peaks, 34, 34 and
 * 210, 16.
 */
export const mountains = `<path d="M-20 200L34 34l52 96 66-40 58-74 60 184V280H-20Z" fill="#6FBF92"/><path d="M34 34l-13 40 11-6 9 9 8-8 6 3ZM210 16l-27 35 13 4 11-9 9 10 11-4Z" fill="#fff"/>`
export const stick = `<path d="M212 92v106" stroke="${ink}" stroke-width="13" stroke-linecap="round"/><path d="M212 92v106" stroke="#A9703C" stroke-width="5" stroke-linecap="round"/>`
export const hat = `<path d="M72 66c4-44 92-44 96 0Z" fill="#48A97A" ${edge}/><path d="M44 68q76-22 152 0 4 10-6 10-70-16-140 0-10 0-6-10Z" fill="#48A97A" ${edge}/><path d="M74 60q46-12 92 0" fill="none" stroke="#FFE28A" stroke-width="7"/>`
export const fist = (x: number, y: number, colour = '#FFAE57') =>
  at(
    x,
    y,
    `<path d="M-14 2c0-14 2-20 6-32 3-9 18-6 16 4l-4 16h18q9 0 8 10l-3 20q-2 10-12 10h-20q-9 0-9-10Z" fill="${colour}" ${edge}/><path d="M14 4h14M13 15h14" stroke="${ink}" stroke-width="4" stroke-linecap="round"/>`,
    0,
    1.1,
  )
export const tick = at(
  198,
  62,
  `<circle r="25" fill="#48C78E" ${edge}/><path d="M-11 1l8 9 15-18" fill="none" stroke="#fff" stroke-width="8" stroke-linecap="round" stroke-linejoin="round"/>`,
)
/**
 * Both dark bars come before both red ones. Finishing one bar at a time would draw the second
 * one's outline across the first at the crossing.
 */
export const cross = `<g stroke="${ink}" stroke-width="29" stroke-linecap="round"><path d="M82 190l76-38M158 190l-76-38"/></g><g stroke="#E5383B" stroke-width="18" stroke-linecap="round"><path d="M82 190l76-38M158 190l-76-38"/></g>`
/**
 * The halves turn by 8 in opposite directions around 0, 0, near their middle, which opens the
 * crack towards the top.
 */
export const brokenHeart = at(
  120,
  160,
  `<g ${edge}><path d="M-4 34c-44-26-42-56-24-60 12-3 20 3 24 10l-8 14 12 10-8 12Z" fill="#F4517B" transform="rotate(-8)"/><path d="M6 34c44-26 42-56 24-60-12-3-20 3-22 8l-8 16 12 10-8 12Z" fill="#F4517B" transform="rotate(8)"/></g>`,
)
/**
 * Unlike the small heart, size is a plain factor here: the path is about 78 wide, so 0.62 gives
 * some 48.
 */
export const bigHeart = (x: number, y: number, size: number) =>
  `${at(x, y, `<path d="M0 36C-58 0-40-42-16-38-8-37-2-30 0-24 2-30 8-37 16-38 40-42 58 0 0 36Z" fill="#F4517B" ${edge}/><path d="M-22-20q-8 6-5 16" fill="none" stroke="#FFC2D1" stroke-width="6" stroke-linecap="round"/>`, 0, size)}`
/** With both paws on it. */
export const table = `<path d="M14 176h212v18h-212Z" fill="#C98A4B" ${edge}/><path d="M34 196v10M206 196v10" ${edge}/><g fill="#FFF0DA" ${edge}><ellipse cx="62" cy="170" rx="18" ry="14"/><ellipse cx="178" cy="170" rx="18" ry="14"/></g>`
/**
 * The transform belongs to the cloud alone; the rain below it is already in picture coordinates.
 */
export const cloud = `<path d="M70 34a18 18 0 0 1 4-35 26 26 0 0 1 48-6 22 22 0 0 1 36 12 15 15 0 0 1 0 29Z" transform="translate(28 22) scale(.8)" fill="#9FB3CC" ${edge}/><path d="M90 58l-4 11M110 60l-4 11M130 60l-4 11M150 58l-4 11" stroke="#5FA8DC" stroke-width="6" stroke-linecap="round"/>`
export const gloom =
  '<path d="M150 22v44M164 16v40M178 22v44M192 30v38" stroke="#6C7BA8" stroke-width="5" stroke-linecap="round"/>'
export const dust = `<g fill="#fff" ${edge}><circle cx="212" cy="186" r="13"/><circle cx="228" cy="170" r="9"/></g><path d="M206 120h28M212 140h22M204 100h22" stroke="${ink}" stroke-width="5" stroke-linecap="round"/>`
export const suitcase = at(
  48,
  172,
  `<path d="M-10-24v-12h20v12" fill="none" ${edge}/><rect x="-28" y="-24" width="56" height="44" rx="8" fill="#4BB7F0" ${edge}/><path d="M-12-24v44M12-24v44" stroke="${ink}" stroke-width="4"/>`,
)
/**
 * Round caps add 3 to both ends of each dash of 2, so the seam shows as short beads 8 long with
 * gaps of 8.
 */
export const pillow = `<path d="M6 206q-8-46 26-44 88 12 176 0 34-2 26 44Z" fill="#8FA6EE" ${edge}/><path d="M20 182q100 18 200 0" fill="none" stroke="#C8D4FA" stroke-width="6" stroke-dasharray="2 14" stroke-linecap="round"/>`
export const ellipsis = `<path d="M166 52a26 22 0 0 1 26-26h14a24 24 0 0 1 0 48h-14l-16 10 2-16a24 24 0 0 1-12-16Z" fill="#fff" ${edge}/><g fill="${ink}"><circle cx="185" cy="50" r="4.500"/><circle cx="199" cy="50" r="4.500"/><circle cx="213" cy="50" r="4.500"/></g>`
export const circles = `<g fill="none" stroke="${ink}" stroke-width="4" stroke-linecap="round"><ellipse cx="38" cy="192" rx="22" ry="8"/><ellipse cx="38" cy="192" rx="11" ry="4"/></g><path d="M60 156L44 188" stroke="${ink}" stroke-width="8" stroke-linecap="round"/>`
export const shock = `<path d="M36 74L14 60M50 50L38 28M204 74l22-14M190 50l12-22M120 30V8" stroke="#E5383B" stroke-width="7" stroke-linecap="round"/>`
export const speed = `<path d="M6 92h34M2 118h26M6 148h30" stroke="${ink}" stroke-width="6" stroke-linecap="round"/>`
export const cape = `<path d="M70 150C40 150 18 166-6 190c30 8 66 8 90-2Z" fill="#E5383B" ${edge}/>`
/**
 * Five petals at steps of 72 fill the circle. Each touches 0, 0 with its lower end, and the yellow
 * disc comes last to cover the point where they meet.
 */
export const flowers = (x: number, y: number) =>
  at(
    x,
    y,
    `<g fill="#fff" stroke="#F4A3B8" stroke-width="2">${[0, 72, 144, 216, 288].map((turn) => `<ellipse cy="-9" rx="6.500" ry="9" transform="rotate(${turn})"/>`).join('')}</g><circle r="5.500" fill="#FFC629"/>`,
  )
/** Of somebody who stands above. */
export const strokingHand = `<path d="M150 4C130 20 128 36 104 46" fill="none" stroke="${ink}" stroke-width="40" stroke-linecap="round"/><path d="M156 0C130 20 128 36 104 46" fill="none" stroke="#FFF7E6" stroke-width="28" stroke-linecap="round"/>`
