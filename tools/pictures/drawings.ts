import { accent, glyph, gold, letters, type Picture } from './style.ts'

/** Drawings that no icon of the set gives. */

export const logo: Picture = {
  width: 120,
  height: 120,
  drawing: `
    <defs><clipPath id="bubble"><path d="M60 23c23 0 41 15 41 35S83 93 60 93c-4.5 0-8.8-.6-12.8-1.7L29 99l4.2-15.5C24.4 77 19 68 19 58c0-20 18-35 41-35Z"/></clipPath></defs>
    <rect width="120" height="120" rx="28" fill="${accent}"/>
    <g clip-path="url(#bubble)">
      <rect width="120" height="120" fill="#fff"/>
      <circle cx="77" cy="44" r="7.5" fill="#FFC24A"/>
      <path d="M27 72c8-2 13-22 27-22 12 0 17 12 24 16 5 3 10 5 16 6v10H27Z" fill="#35C48B"/>
      <path d="M10 73q8.5-6 17 0t17 0 17 0 17 0 17 0 17 0v40H10Z" fill="#5CC3F5"/>
      <path d="M10 84q8.5-6 17 0t17 0 17 0 17 0 17 0 17 0v40H10Z" fill="#2F9FE3"/>
    </g>`,
}

export const person: Picture = {
  width: 80,
  height: 80,
  drawing: `<rect width="80" height="80" fill="#C4D2F2"/>
    <g fill="#fff"><circle cx="40" cy="31" r="14"/><path d="M12 80c0-17 12-28 28-28s28 11 28 28Z"/></g>`,
}

export const people: Picture = {
  width: 80,
  height: 80,
  drawing: `<rect width="80" height="80" fill="#8FB0FB"/>
    <g fill="#CBDBFE"><circle cx="21" cy="34" r="9"/><path d="M2 68c0-13 8-21 19-21s19 8 19 21Z"/>
    <circle cx="59" cy="34" r="9"/><path d="M40 68c0-13 8-21 19-21s19 8 19 21Z"/></g>
    <g fill="#fff"><circle cx="40" cy="33" r="12"/><path d="M16 80c0-19 10-30 24-30s24 11 24 30Z"/></g>`,
}

/** An islander's face: each has its own colour, hair and look. */
export function islander(ground: string, hair: string, cut: string, mouth: string): Picture {
  return {
    width: 80,
    height: 80,
    drawing: `<rect width="80" height="80" fill="${ground}"/>
      <path d="M14 80c2-14 12-20 26-20s24 6 26 20Z" fill="#fff" opacity=".85"/>
      <rect x="34" y="52" width="12" height="14" rx="6" fill="#F3C3A0"/>
      <circle cx="40" cy="39" r="18" fill="#FBD7B8"/><path d="${cut}" fill="${hair}"/>
      <circle cx="33.5" cy="41" r="2" fill="#3A3341"/><circle cx="46.5" cy="41" r="2" fill="#3A3341"/>
      <path d="${mouth}" fill="none" stroke="#B4584A" stroke-width="2" stroke-linecap="round"/>`,
  }
}

export const smile = 'M35 48q5 5 10 0'
export const grin = 'M36 48.5h8'

/** The default cover of a profile: an island at dusk, in the upper third, which is all that most pages show. */
export const cover: Picture = {
  width: 390,
  height: 844,
  drawing: `<defs>
      <linearGradient id="dusk" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#4B74E8"/><stop offset=".7" stop-color="#A9B8F7"/><stop offset="1" stop-color="#FFD9C2"/></linearGradient>
      <linearGradient id="sea" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#3F66C8"/><stop offset="1" stop-color="#1F3A85"/></linearGradient>
      <radialGradient id="sun"><stop stop-color="#FFE9C9"/><stop offset=".5" stop-color="#FFE9C9" stop-opacity=".35"/><stop offset="1" stop-color="#FFE9C9" stop-opacity="0"/></radialGradient></defs>
    <rect width="390" height="256" fill="url(#dusk)"/>
    <circle cx="338" cy="108" r="85" fill="url(#sun)"/>
    <path d="M44 110h46a11 11 0 0 0 0-22 18 18 0 0 0-34-5 14 14 0 0 0-12 27ZM186 74h34a8 8 0 0 0 0-16 13 13 0 0 0-25-4 10 10 0 0 0-9 20Z" fill="#fff" opacity=".35"/>
    <path d="M0 252c40-4 58-62 108-62 44 0 62 40 102 48 26 5 46 12 64 14Z" fill="#5C79C9"/>
    <path d="M150 254c24-2 40-28 68-28s42 20 72 23 66 4 100 5v6H150Z" fill="#4967BC"/>
    <path d="M0 252h390v592H0Z" fill="url(#sea)"/>
    <path d="M296 270h76M310 286h50M286 308h84M318 334h34M298 366h62M314 404h30M40 296h60M124 342h74M48 398h52M150 470h90M60 552h70M250 600h80M120 690h110M280 752h60" stroke="#FFE0C4" stroke-width="3" stroke-linecap="round" opacity=".3"/>`,
}

/** The empty business card. */
export const blankCard: Picture = {
  width: 220,
  height: 140,
  drawing: `<rect x="22" y="12" width="176" height="106" rx="14" fill="#DCE6FE"/>
    <rect x="12" y="22" width="196" height="108" rx="14" fill="#fff" stroke="#C9D7FC" stroke-width="2"/>
    <circle cx="48" cy="62" r="18" fill="#DCE6FE"/><circle cx="48" cy="57" r="6.5" fill="#fff"/><path d="M37 74c1-7 5-10 11-10s10 3 11 10Z" fill="#fff"/>
    <path d="M80 54h76M80 70h50M32 100h130" stroke="#DCE6FE" stroke-width="7" stroke-linecap="round"/>
    <circle cx="184" cy="104" r="14" fill="${accent}"/><path d="M184 98v12M178 104h12" stroke="#fff" stroke-width="2.5" stroke-linecap="round"/>`,
}

export const coin: Picture = {
  width: 32,
  height: 32,
  drawing: `<circle cx="16" cy="16" r="15" fill="#E79A0C"/><circle cx="16" cy="15" r="14" fill="#FFC93C"/>
    <circle cx="16" cy="15" r="10.5" fill="none" stroke="#F0A51B" stroke-width="1.6"/>
    <path d="m16 8.5 2 4.2 4.6.6-3.4 3.2.9 4.6-4.1-2.3-4.1 2.3.9-4.6-3.4-3.2 4.6-.6Z" fill="#fff"/>`,
}

/** A speaker with its waves on the side to which the sound goes. */
export function speaker(colour: string, mirrored: boolean): Picture {
  const waves = `<g fill="none" stroke="${colour}" stroke-width="2.2" stroke-linecap="round"><path d="M11.5 8.5a5 5 0 0 1 0 7M15 5a10 10 0 0 1 0 14"/></g>`
  const drawing = `<circle cx="7" cy="12" r="2.2" fill="${colour}"/>${waves}`
  return {
    width: 24,
    height: 24,
    drawing: mirrored ? `<g transform="matrix(-1 0 0 1 24 0)">${drawing}</g>` : drawing,
  }
}

export function gender(colour: string, name: string): Picture {
  return {
    width: 20,
    height: 20,
    drawing: `<circle cx="10" cy="10" r="10" fill="${colour}"/>${glyph(name, 3.5, 3.5, 13, { colour: '#fff', line: 2.6 })}`,
  }
}

/** A sheet of paper with a folded corner that names the kind of a file. */
export function file(colour: string, mark: { text: string } | { icon: string }): Picture {
  const sheet = `<path d="M12 3h25l15 15v37a6 6 0 0 1-6 6H12a6 6 0 0 1-6-6V9a6 6 0 0 1 6-6Z" fill="${colour}"/><path d="M37 3l15 15H42a5 5 0 0 1-5-5Z" fill="#fff" opacity=".45"/>`
  const sign =
    'text' in mark
      ? letters(mark.text, 29, 40, mark.text.length > 2 ? 14 : 20, '#fff')
      : glyph(mark.icon, 15, 25, 28, { colour: '#fff', line: 1.9 })
  return { width: 58, height: 64, drawing: sheet + sign }
}

function ring(colours: string[]) {
  const step = 360 / colours.length
  const point = (angle: number) => {
    const radians = ((angle - 90) * Math.PI) / 180
    return `${(60 + 53 * Math.cos(radians)).toFixed(2)} ${(60 + 53 * Math.sin(radians)).toFixed(2)}`
  }
  return colours
    .map((colour, i) => {
      const arc = `M${point(i * step)}A53 53 0 0 1 ${point((i + 1) * step + 0.6)}`
      return `<path d="${arc}" fill="none" stroke="${colour}" stroke-width="8"/>`
    })
    .join('')
}

/** A ring around a round portrait, with an ornament below. */
export function frame(colours: string[], ornament: string): Picture {
  const rim = `<circle cx="60" cy="60" r="48.5" fill="none" stroke="#fff" stroke-opacity=".7" stroke-width="1.5"/>`
  return { width: 120, height: 120, drawing: ring(colours) + rim + ornament }
}

export const shades = (from: string, to: string) => [from, to, from, to, from, to, from, to]
export const rainbow = Array.from({ length: 36 }, (_, i) => `hsl(${i * 10} 85% 62%)`)
export const jewel = (colour: string) =>
  `<path d="M60 99l9 9-9 11-9-11Z" fill="${colour}" stroke="#fff" stroke-width="2" stroke-linejoin="round"/>`
export const heart = (x: number, y: number, size: number) =>
  `<path transform="translate(${x} ${y}) scale(${size / 20})" d="M0 8C-14-1-8-12 0-6 8-12 14-1 0 8Z" fill="#FF5C8A" stroke="#fff" stroke-width="1.8"/>`

/** A shield with the badge's level. */
export function badge(level: number, colour: string): Picture {
  return {
    width: 32,
    height: 32,
    drawing: `<path d="M16 2l12 4v9c0 8-5 12.5-12 15C9 27.5 4 23 4 15V6Z" fill="${colour}"/>
      <path d="M16 5l9 3v7c0 6-3.7 9.7-9 11.8Z" fill="#fff" opacity=".22"/>${letters(String(level), 16, 15.5, 14, '#fff')}`,
  }
}

/** Stands for a picture that a share or an activity doesn't have. */
export const landscape = (width: number, height: number): Picture => ({
  width,
  height,
  drawing: `<rect width="${width}" height="${height}" fill="#E4ECFE"/>
    <circle cx="${width * 0.72}" cy="${height * 0.3}" r="${height * 0.1}" fill="${gold}" opacity=".7"/>
    <path d="M0 ${height}V${height * 0.78}L${width * 0.3} ${height * 0.42}l${width * 0.24} ${height * 0.3} ${width * 0.14}-${height * 0.14}L${width} ${height * 0.84}V${height}Z" fill="#A9C1FB"/>`,
})

/** Stands for the emoji. */
export const face: Picture = {
  width: 40,
  height: 40,
  drawing:
    '<circle cx="20" cy="20" r="16" fill="#FFC83D"/><g fill="none" stroke="#5B3A00" stroke-width="2.4" stroke-linecap="round"><path d="M14 16v2.4M26 16v2.4"/><path d="M13 24q7 7 14 0"/></g>',
}
