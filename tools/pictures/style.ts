import { readFileSync } from 'node:fs'

/** The colours and building blocks that all pictures share, so that they look like one family. */
export const accent = '#386BF6'
export const ink = '#3A4256'
export const grey = '#8B93A5'
export const red = '#F64D38'
export const green = '#2EB872'
export const orange = '#F6A638'
export const sky = '#38B2F6'
export const violet = '#8E5BF6'
export const pink = '#F0568C'
export const gold = '#F2B01E'

export interface Picture {
  width: number
  height: number
  /** what stands inside the svg element */
  drawing: string
}

interface Look {
  colour?: string
  /** line width on the icon's own 24 × 24 grid */
  line?: number
  solid?: boolean
}

function shapesOf(folder: 'outline' | 'filled', name: string) {
  const file = new URL(`../../node_modules/@tabler/icons/icons/${folder}/${name}.svg`, import.meta.url)
  const inside = readFileSync(file, 'utf8').replace(/^[^>]*>|<\/svg>\s*$/g, '')
  return inside.replace(/<path stroke="none"[^>]*>/, '')
}

/** An icon of the set, placed with its top left corner at x, y. */
export function glyph(name: string, x: number, y: number, size: number, look: Look = {}) {
  const { colour = ink, line = 1.8, solid = false } = look
  const paint = solid
    ? `fill="${colour}" stroke="none"`
    : `fill="none" stroke="${colour}" stroke-width="${line}" stroke-linecap="round" stroke-linejoin="round"`
  const place = `translate(${x} ${y}) scale(${size / 24})`
  return `<g transform="${place}" ${paint}>${shapesOf(solid ? 'filled' : 'outline', name)}</g>`
}

export function line(name: string, colour = ink, weight = 1.8): Picture {
  return { width: 24, height: 24, drawing: glyph(name, 0, 0, 24, { colour, line: weight }) }
}

export function solid(name: string, colour = accent): Picture {
  return { width: 24, height: 24, drawing: glyph(name, 0, 0, 24, { colour, solid: true }) }
}

/** A white icon on a coloured tile, for menu entries. */
export function tile(name: string, colour: string): Picture {
  const square = `<rect width="40" height="40" rx="11" fill="${colour}"/>`
  return { width: 40, height: 40, drawing: square + glyph(name, 8.5, 8.5, 23, { colour: '#fff', line: 1.9 }) }
}

export function letterTile(text: string, colour: string): Picture {
  return {
    width: 40,
    height: 40,
    drawing: `<rect width="40" height="40" rx="11" fill="${colour}"/>${letters(text, 20, 20, text.length > 1 ? 14 : 21, '#fff')}`,
  }
}

/** A round button of the call pages. */
export function button(name: string, ground: string, colour = '#fff', turned = 0): Picture {
  const circle = `<circle cx="32" cy="32" r="32" fill="${ground}"/>`
  const sign = glyph(name, 17, 17, 30, { colour, line: 1.7 })
  return { width: 64, height: 64, drawing: `${circle}<g transform="rotate(${turned} 32 32)">${sign}</g>` }
}

export function letters(text: string, x: number, y: number, size: number, colour: string) {
  return `<text x="${x}" y="${y}" font-family="Noto Sans CJK SC" font-weight="700" font-size="${size}" fill="${colour}" text-anchor="middle" dominant-baseline="central">${text}</text>`
}

/** What an empty list shows: an icon on a sheet of paper, among clouds. */
export function emptiness(name: string): Picture {
  return {
    width: 160,
    height: 120,
    drawing: `
      <ellipse cx="80" cy="106" rx="52" ry="6" fill="#E9EDF7"/>
      <path d="M22 88a14 14 0 0 1 3-27.6 22 22 0 0 1 40-12A19 19 0 0 1 95 41a24 24 0 0 1 39 17 15.5 15.5 0 0 1 2 30Z" fill="#F0F4FF"/>
      <circle cx="31" cy="35" r="3" fill="#D5E0FD"/><circle cx="131" cy="29" r="4.5" fill="#D5E0FD"/>
      <path d="M119 12v8M115 16h8M44 17v6M41 20h6" stroke="#B9CBFB" stroke-width="2" stroke-linecap="round"/>
      <rect x="51" y="36" width="58" height="66" rx="12" fill="#fff" stroke="#C9D7FC" stroke-width="2"/>
      ${glyph(name, 62, 47, 36, { colour: '#7C9CF8', line: 1.5 })}
      <path d="M66 92h28" stroke="#DDE6FE" stroke-width="4" stroke-linecap="round"/>`,
  }
}
