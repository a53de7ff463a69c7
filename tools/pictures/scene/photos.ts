/*
 * Builds the photographs of the scene as SVG strings paired with their sizes. Landscapes come from
 * mountains, still lifes from still.ts, and the boardwalk and the signpost are drawn here. Those
 * pictures are made once, when the module loads, while clouds and rain are functions that draw one
 * moment t per call. Scattered positions come from dice, keyed by an index and a seed. A size is
 * given once to photo and again to the drawing, or is fixed inside it, so the two have to be
 * changed together.
 */
import type { Picture } from '../style.ts'
import { dice, mountains } from './mountains.ts'
import { bouquet, flowerShop, noodles, table, window } from './still.ts'

const photo = (width: number, height: number, drawing: string): Picture => ({ width, height, drawing })

/**
 * Shared by sunrise and clouds, which spread it first and then add their own size, sun and seed. A
 * new colour here changes both.
 */
const dawn = {
  sky: ['#5B7DB8', '#F2B68C', '#FFE3B5'],
  ridges: ['#B99AAE', '#8F7FA3', '#66648F', '#434C72', '#232B45'],
  mist: '#F8D3B4',
}

const sunrise = photo(
  1200,
  800,
  mountains({
    ...dawn,
    width: 1200,
    height: 800,
    sun: { x: 820, y: 250, size: 30, colour: '#FFD58A' },
    pines: true,
    seed: 3,
  }),
)

const panorama = photo(
  2400,
  600,
  mountains({
    width: 2400,
    height: 600,
    sky: ['#4D8FD6', '#A9D2F2', '#EAF5FA'],
    sun: { x: 1900, y: 120, size: 20, colour: '#FFF3C4' },
    ridges: ['#9DBBD3', '#7BA3B4', '#5C8C85', '#3E7259', '#27513B'],
    mist: '#E3EFF3',
    pines: true,
    seed: 8,
  }),
)

/** A wooden way through autumn trees, and somebody who turns round. */
function boardwalk() {
  // Even trunks stand on the left and odd ones on the right. The sort puts the nearest last
  // because SVG paints later shapes over earlier ones; without it a far trunk could cover a near
  // one. Colours are picked before the sort, whereas the index that seeds the foliage in the
  // markup below is the position after it.
  const trunks = Array.from({ length: 9 }, (_, i) => {
    const left = i % 2 === 0
    const near = dice(i, 4)
    // Near trunks stand towards the edges and far ones towards the middle: near 1 gives x 40 or
    // 760, near 0.5 gives 155 or 645, near 0 gives 270 or 530.
    const x = left ? 40 + 230 * (1 - near) : 760 - 230 * (1 - near)
    return { x, near, colour: ['#4A3226', '#5E4332', '#3B281F'][i % 3] }
  }).sort((a, b) => a.near - b.near)
  const leaves = (x: number, y: number, reach: number, seed: number) =>
    Array.from({ length: 26 }, (_, i) => {
      const angle = dice(i, seed) * 6.3
      // The square root spreads the dots evenly over the area; without it they would crowd at the
      // centre. A roll of 0.25 lands at half the reach, as the disc inside that holds a quarter of
      // the area.
      const far = Math.sqrt(dice(i, seed + 1)) * reach
      const colour = ['#F6A93B', '#E8812D', '#D65A2B', '#F9C95C', '#C8962E'][i % 5]
      return `<circle cx="${x + Math.cos(angle) * far}" cy="${y + Math.sin(angle) * far * 0.7}" r="${reach * (0.12 + 0.12 * dice(i, seed + 2))}" fill="${colour}" opacity=".9"/>`
    }).join('')
  const planks = Array.from({ length: 26 }, (_, i) => {
    // The power bunches the planks at the far end, which gives the perspective. Plank 0 lies at y
    // 640 and is 68 wide, plank 10 is only at about y 715, and plank 25 reaches y 1200 with a
    // width of 728.
    const near = (i / 25) ** 2.2
    const y = 640 + near * 560
    const half = 34 + near * 330
    return `<path d="M${400 - half} ${y}H${400 + half}" stroke="#6F4A30" stroke-width="${2 + near * 8}"/>`
  })
  // Side is -1 for the left and 1 for the right. The foot and the top of a post both grow linearly
  // with near, so one straight line can serve as the handrail: it runs 8 below the top of the
  // farthest post and 24 below that of the nearest.
  const rail = (side: number) =>
    Array.from({ length: 8 }, (_, i) => {
      const near = (i / 7) ** 2.2
      const x = 400 + side * (38 + near * 350)
      const y = 642 + near * 560
      return `<path d="M${x} ${y}v${-46 - near * 250}" stroke="#7C5336" stroke-width="${5 + near * 20}"/>`
    }).join('') +
    `<path d="M${400 + side * 38} 604L${400 + side * 388} 930" stroke="#93653F" stroke-width="13"/>`
  // Layers go from back to front: sky, blurred foliage, glow, sharp trunks, path with planks and
  // rails, the figure, and last the loose leaves. The glow has to follow the blurred foliage to
  // bleach it and precede the trunks to leave them dark. Each loose leaf repeats its dice calls in
  // rotate so that it turns about its own centre.
  return `<linearGradient id="air" x2="0" y2="1"><stop stop-color="#FFF1C9"/><stop offset=".6" stop-color="#F7C77A"/><stop offset="1" stop-color="#A8672F"/></linearGradient>
    <radialGradient id="light" cx="58%" cy="36%" r="55%"><stop stop-color="#FFFDEB" stop-opacity=".95"/><stop offset="1" stop-color="#FFE9B0" stop-opacity="0"/></radialGradient>
    <filter id="far"><feGaussianBlur stdDeviation="9"/></filter>
    <rect width="800" height="1200" fill="url(#air)"/>
    <g filter="url(#far)">${leaves(140, 420, 230, 21)}${leaves(690, 380, 230, 31)}${leaves(400, 250, 200, 41)}</g>
    <rect width="800" height="1200" fill="url(#light)"/>
    ${trunks.map(({ x, near, colour }, i) => `<path d="M${x} 1200L${x + 6} 0h${16 + near * 36}l8 1200Z" fill="${colour}"/>${leaves(x, 130 + 120 * dice(i, 6), 120 + near * 90, i + 50)}`).join('')}
    <path d="M366 640h68L800 1200H0Z" fill="#A97247"/>${planks.join('')}${rail(-1)}${rail(1)}
    <g transform="translate(400 700)">
      <ellipse cy="112" rx="46" ry="9" fill="#000" opacity=".25"/>
      <path d="M-16 40v70M14 40v70" stroke="#38455E" stroke-width="21" stroke-linecap="round"/>
      <path d="M-28-32c0-20 56-20 56 0l3 78q-31 10-62 0Z" fill="#F2788F"/>
      <path d="M-25-18q-17 30-8 54M25-18q17 30 8 54" fill="none" stroke="#F2788F" stroke-width="16" stroke-linecap="round"/>
      <path d="M-31-84c0-44 62-44 62 0 2 26 6 40 10 56h-82c4-16 8-30 10-56Z" fill="#3A2C28"/>
      <ellipse cy="-76" rx="22" ry="25" fill="#F6CFB0"/><path d="M-23-82c2-24 44-24 46 0-14-2-26-6-32-13-3 7-8 11-14 13Z" fill="#3A2C28"/>
      <circle cx="-8" cy="-74" r="2.500" fill="#2B2F36"/><circle cx="8" cy="-74" r="2.500" fill="#2B2F36"/><path d="M-7-64q7 6 14 0" fill="none" stroke="#C4505A" stroke-width="3" stroke-linecap="round"/>
    </g>
    ${Array.from({ length: 24 }, (_, i) => `<ellipse cx="${dice(i, 70) * 800}" cy="${dice(i, 71) * 1150}" rx="9" ry="5" transform="rotate(${dice(i, 72) * 180} ${dice(i, 70) * 800} ${dice(i, 71) * 1150})" fill="#F2A03A"/>`).join('')}`
}

/** Where the way forks. */
function signpost() {
  // The board is 76 high with y as its top edge, and its point sticks out to x 710 on the right or
  // 190 on the left. Both kinds overlap the post around x 450. Boards at 220 and 318 leave a gap
  // of 22 between them.
  const arm = (y: number, text: string, right: boolean) =>
    `<path d="${right ? `M420 ${y}h250l40 38-40 38h-250Z` : `M480 ${y}h-250l-40 38 40 38h250Z`}" fill="#B98250" stroke="#5F3D25" stroke-width="6" stroke-linejoin="round"/><text x="${right ? 550 : 350}" y="${y + 54}" font-family="Noto Sans CJK SC" font-weight="700" font-size="44" text-anchor="middle" fill="#FFF6E0">${text}</text>`
  return `${mountains({ width: 900, height: 675, sky: ['#9CC7E8', '#EEF6F3'], ridges: ['#A9C9C0', '#7FAF97', '#5B9173', '#3D7353'], mist: '#E6F1EA', seed: 14 })}
    <path d="M450 700Q440 620 210 592M450 700Q470 615 700 588" fill="none" stroke="#D8BE8E" stroke-width="30" stroke-linecap="round"/>
    <path d="M436 190h28l4 430h-36Z" fill="#8A5A36" stroke="#5F3D25" stroke-width="6"/>${arm(220, '好汉坡', true)}${arm(318, '八大处', false)}`
}

export const photos: Record<string, Picture> = {
  sunrise,
  panorama,
  boardwalk: photo(800, 1200, boardwalk()),
  signpost: photo(900, 675, signpost()),
  dusk: photo(
    900,
    675,
    mountains({
      width: 900,
      height: 675,
      sky: ['#2E3A6B', '#B0688F', '#F7A77B'],
      ridges: ['#8A6290', '#5D4C80', '#3B3A66', '#20244A'],
      mist: '#D98F92',
      pines: true,
      seed: 22,
    }),
  ),
}

/** More of the way, each at its own hour. */
const hours: Record<string, Parameters<typeof mountains>[0]> = {
  firstlight: {
    width: 900,
    height: 900,
    sky: ['#1B2550', '#4A5C96', '#E9A489'],
    ridges: ['#6E6A98', '#474A7A', '#2C3058', '#161A36'],
    mist: '#C58F95',
    pines: true,
    seed: 31,
  },
  valley: {
    width: 900,
    height: 1200,
    sky: ['#7DB4DE', '#D3E9F2'],
    ridges: ['#A8CBC3', '#7FB19A', '#5A9476', '#3C7556', '#27543C'],
    mist: '#EAF4EE',
    pines: true,
    seed: 41,
  },
  snowline: {
    width: 1200,
    height: 900,
    sky: ['#8FB0D6', '#E4EDF6'],
    ridges: ['#F4F8FC', '#D5E1EE', '#AFC3DA', '#7F9ABA'],
    mist: '#FFFFFF',
    pines: true,
    seed: 52,
  },
  maples: {
    width: 900,
    height: 900,
    sky: ['#F8DDA4', '#FFF4DC'],
    sun: { x: 640, y: 190, size: 26, colour: '#FFE9A8' },
    ridges: ['#EBB27A', '#DE8A4E', '#C4602F', '#8E3A22'],
    mist: '#FBE3BE',
    pines: true,
    seed: 63,
  },
}

/**
 * The first four drawings have their coordinates fixed inside, so these sizes must match them;
 * window scales itself to the size it is given. This object is spread last into posted, so a name
 * also present in hours would take its picture from here.
 */
const still = {
  bouquet: photo(900, 1200, bouquet()),
  flowershop: photo(1200, 900, flowerShop()),
  table: photo(1200, 900, table()),
  noodles: photo(900, 900, noodles()),
  window: photo(900, 1600, window(900, 1600)),
}

/** What the people of the scene post for their friends. */
export const posted: Record<string, Picture> = {
  ...Object.fromEntries(
    Object.entries(hours).map(([name, view]) => [name, photo(view.width, view.height, mountains(view))]),
  ),
  ...still,
}

/**
 * The size is used by clouds both for the picture and, through the spread, for mountains. Over t
 * from 0 to 1 its sun climbs from y 150 to 110 and the drift grows from 0 to 260, so unlike rain
 * it does not return to its start.
 */
export const FILM = { width: 640, height: 360, seconds: 5, rate: 20 }

/** The sea of clouds from the top, at a moment from 0 to 1. */
export const clouds = (t: number): Picture =>
  photo(
    FILM.width,
    FILM.height,
    mountains({
      ...dawn,
      ...FILM,
      sun: { x: 420, y: 150 - 40 * t, size: 14, colour: '#FFD58A' },
      drift: 260 * t,
      seed: 5,
    }),
  )

/**
 * This is exactly the coordinate space inside window, so the rain is drawn there at scale 1.
 */
export const RAIN = { width: 360, height: 640, seconds: 4, rate: 20 }

/** Rain outside, at a moment from 0 to 1; the end leads into the beginning. */
export const rain = (t: number): Picture => photo(RAIN.width, RAIN.height, window(RAIN.width, RAIN.height, t))
