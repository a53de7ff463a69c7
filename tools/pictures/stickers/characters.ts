/*
 * Draws the cat and the bun from one shared recipe. A Look chooses the face, the pose and the
 * posture, and a Body supplies the shape and colours, so the poses and faces fit both because both
 * bodies are drawn around x 120 and stand near y 188. The function draw fills in the defaults,
 * looks up the pose and stacks the parts from back to front. The result is a markup string without
 * an svg element around it.
 */
import { blush, eyes, mouths } from './face.ts'

const ink = '#54301F'

/** How a character looks at one moment. */
export interface Look {
  /**
   * Every field may be left out; draw then takes dots, cat, down, no tilt, no move and a squash of
   * 1.
   */
  eyes?: keyof typeof eyes
  mouth?: keyof typeof mouths
  /**
   * The names come from the keys of arms below, which satisfies keeps exact while checking the
   * poses, so a misspelt pose fails to compile.
   */
  arms?: keyof typeof arms
  /** red cheeks */
  shy?: boolean
  /** drawn behind and before it */
  behind?: string
  /**
   * Both layers lie outside the moved group, so props keep their place when the character tilts,
   * moves or squashes.
   */
  before?: string
  /** degrees */
  tilt?: number
  /** to the right and down */
  move?: [number, number]
  /** wider and lower above 1 */
  squash?: number
}

/**
 * A pose may use both parts: mouth has one arm reaching and one paw held on the face. An empty
 * path in reach leaves that arm out.
 */
interface Paw {
  /** from the shoulder, behind the body */
  reach?: [left: string, right: string]
  /** where the paws lie on the body */
  hold?: [x: number, y: number][]
}

/**
 * The relaxed left arm, reused by poses that only move the other one.
 */
const rest = 'M60 160L46 172'
const restRight = 'M180 160L194 172'

/** What they do with their arms. */
const arms = {
  down: { reach: [rest, restRight] },
  up: { reach: ['M56 134L26 96', 'M184 134L214 96'] },
  wide: { reach: ['M58 146L16 132', 'M182 146L224 132'] },
  wave: { reach: [rest, 'M184 130L212 86'] },
  waveOut: { reach: [rest, 'M184 130L224 104'] },
  leftUp: { reach: ['M56 134L26 96', restRight] },
  together: {
    hold: [
      [106, 168],
      [134, 168],
    ],
  },
  cheeks: {
    hold: [
      [70, 152],
      [170, 152],
    ],
  },
  eyes: {
    hold: [
      [84, 122],
      [156, 122],
    ],
  },
  mouth: { reach: [rest, ''], hold: [[126, 146]] },
  belly: {
    hold: [
      [90, 165],
      [150, 165],
    ],
  },
  hips: { reach: ['M60 150L36 158 58 176', 'M180 150L204 158 182 176'] },
  chin: { reach: [rest, ''], hold: [[150, 158]] },
  crossed: {
    hold: [
      [100, 166],
      [140, 166],
    ],
  },
  head: { reach: ['M62 120L50 72', 'M178 120L190 72'] },
  none: {},
} satisfies Record<string, Paw>

interface Body {
  skin: string
  paw: string
  /**
   * Painted before the arms and the body, for parts such as the tail and ears that the body should
   * partly cover.
   */
  behind: string
  shape: string
  marks: string
}

const outline = `stroke="${ink}" stroke-width="6" stroke-linejoin="round" stroke-linecap="round"`

const cat: Body = {
  skin: '#FFAE57',
  paw: '#FFF0DA',
  behind: `
    <path d="M176 170c34 6 48-14 36-42" fill="none" stroke="${ink}" stroke-width="25" stroke-linecap="round"/>
    <path d="M176 170c34 6 48-14 36-42" fill="none" stroke="#FFAE57" stroke-width="14" stroke-linecap="round"/>
    <path d="M54 96L52 40q2-8 10-4l38 24ZM186 96l2-56q-2-8-10-4l-38 24Z" fill="#FFAE57" ${outline}/>
    <path d="M64 74l-1-22 17 12ZM176 74l1-22-17 12Z" fill="#FF9C9C"/>`,
  shape: 'M120 50c52 0 78 36 78 80 0 40-28 58-78 58s-78-18-78-58c0-44 26-80 78-80Z',
  marks: `
    <path d="M120 190c-40 0-52-14-46-26 8-14 28-18 46-18s38 4 46 18c6 12-6 26-46 26Z" fill="#FFF0DA"/>
    <ellipse cx="120" cy="138" rx="27" ry="17" fill="#FFF0DA"/>
    <path d="M120 56v18M102 58l3 13M138 58l-3 13" stroke="#E07F25" stroke-width="8" stroke-linecap="round"/>
    <path d="M46 118l13 4M44 134l13 1M194 118l-13 4M196 134l-13 1" stroke="#E07F25" stroke-width="6" stroke-linecap="round"/>`,
}

/** A steamed bun, with its folds on top. */
const bun: Body = {
  skin: '#FFF7E6',
  paw: '#FFF7E6',
  behind: '',
  shape:
    'M120 34c8 0 10 10 20 14 34 12 62 42 62 84 0 38-30 56-82 56s-82-18-82-56c0-42 28-72 62-84 10-4 12-14 20-14Z',
  marks: `
    <path d="M40 150c8 28 38 38 80 38s72-10 80-38c-14 18-40 24-80 24s-66-6-80-24Z" fill="#F6DFB8"/>
    <path d="M120 44c-2 14-8 26-22 34M120 44c2 14 8 26 22 34M108 50c-10 8-24 14-36 24M132 50c10 8 24 14 36 24M120 46v26" fill="none" stroke="#DDB27C" stroke-width="5" stroke-linecap="round"/>`,
}

/**
 * The path is stroked twice, 34 wide in ink and 22 wide in skin, which leaves an outline of 6 on
 * either side. An empty path gives back an empty string and draws nothing.
 */
const limb = (d: string, skin: string) =>
  d &&
  `<path d="${d}" fill="none" stroke="${ink}" stroke-width="34" stroke-linecap="round" stroke-linejoin="round"/><path d="${d}" fill="none" stroke="${skin}" stroke-width="22" stroke-linecap="round" stroke-linejoin="round"/>`

const feet = (paw: string) =>
  `<g fill="${paw}" ${outline}><ellipse cx="88" cy="187" rx="17" ry="10"/><ellipse cx="152" cy="187" rx="17" ry="10"/></g>`

function draw(body: Body, look: Look) {
  const { eyes: eye = 'dots', mouth = 'cat', tilt = 0, move = [0, 0], squash = 1 } = look
  // The type is widened to Paw so that reach and hold can both be read, though a single pose may
  // have neither.
  const paw: Paw = arms[look.arms ?? 'down']
  const [dx, dy] = move
  // Transforms apply from right to left: the body is scaled about 120, 190, then tilted about 120,
  // 188, then moved. Scaling from there keeps the feet on the ground. The height takes what the
  // width gains, so 1.06 wide is 0.94 high, and squash has to stay between 0 and 2.
  const place = `translate(${dx} ${dy}) rotate(${tilt} 120 188) translate(120 190) scale(${squash} ${2 - squash}) translate(-120 -190)`
  // The outline is stroked a second time after the marks, which would otherwise cover its inner
  // half where they touch the edge. Held paws come after the face so that they can lie on cheeks
  // or mouth, while reaching arms stay behind the body.
  return `${look.behind ?? ''}<g transform="${place}">
    ${body.behind}${(paw.reach ?? []).map((d) => limb(d, body.skin)).join('')}
    <path d="${body.shape}" fill="${body.skin}" ${outline}/>
    ${body.marks}<path d="${body.shape}" fill="none" ${outline}/>${feet(body.paw)}
    ${blush(look.shy)}${eyes[eye]}${mouths[mouth]}
    ${(paw.hold ?? []).map(([x, y]) => `<ellipse cx="${x}" cy="${y}" rx="17" ry="14" fill="${body.paw}" ${outline}/>`).join('')}
  </g>${look.before ?? ''}`
}

export const drawCat = (look: Look) => draw(cat, look)
export const drawBun = (look: Look) => draw(bun, look)
