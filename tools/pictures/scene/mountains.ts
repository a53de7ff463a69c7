/** Mountains in mist, as a camera sees them. */
interface View {
  width: number
  height: number
  sky: string[]
  sun?: { x: number; y: number; size: number; colour: string }
  /** from the farthest to the nearest */
  ridges: string[]
  mist: string
  /** where the farthest ridge and the nearest one stand, from 0 to 1 */
  from?: number
  to?: number
  seed?: number
  /** how far the clouds have moved, in pixels */
  drift?: number
  pines?: boolean
}

/** A line that is as rough from afar as from near. */
function heightAt(x: number, seed: number) {
  let sum = 0
  for (let octave = 0; octave < 6; octave++) {
    const size = 420 / 2 ** octave
    const at = x / size + seed * 17.3 + octave * 5.1
    const cell = Math.floor(at)
    const part = at - cell
    const smooth = part * part * (3 - 2 * part)
    sum += (dice(cell, seed) * (1 - smooth) + dice(cell + 1, seed) * smooth) / 2 ** octave
  }
  return sum / 1.97
}
export function dice(i: number, seed: number) {
  const value = Math.sin(i * 127.1 + seed * 311.7) * 43758.5453
  return value - Math.floor(value)
}

const gradient = (id: string, colours: string[]) =>
  `<linearGradient id="${id}" x2="0" y2="1">${colours
    .map((colour, i) => `<stop offset="${i / (colours.length - 1)}" stop-color="${colour}"/>`)
    .join('')}</linearGradient>`

function pine(x: number, foot: number, size: number, colour: string) {
  const tiers = [0, 1, 2, 3].map((i) => {
    const top = foot - size + i * size * 0.2
    const half = size * (0.1 + i * 0.055)
    return `M${x} ${top}l${half} ${size * 0.32}h${-2 * half}Z`
  })
  return `<path d="${tiers.join('')}M${x - size * 0.02} ${foot - size * 0.15}h${size * 0.04}v${size * 0.2}h${-size * 0.04}Z" fill="${colour}"/>`
}

export function mountains(view: View) {
  const { width, height, sky, sun, ridges, mist, from = 0.34, to = 0.86, seed = 1, drift = 0, pines } = view
  const layers = ridges.map((colour, i) => {
    const depth = i / Math.max(ridges.length - 1, 1)
    const rise = height * (0.3 - 0.08 * depth)
    const level = height * (from + (to - from) * depth)
    const points: string[] = []
    for (let x = 0; x <= width + 6; x += 6) {
      points.push(`${x} ${Math.round(level + rise * (0.5 - heightAt(x * (1.25 - 0.5 * depth), seed + i)))}`)
    }
    const last = i === ridges.length - 1
    const clouds = last
      ? ''
      : Array.from({ length: 4 }, (_, cloud) => {
          const span = width * 1.5
          const speed = 0.4 + depth
          const x = ((dice(cloud, seed + i * 7) * span + drift * speed) % span) - width * 0.25
          const y = level + rise * (0.55 + 0.3 * dice(cloud, seed + i * 3))
          return `<ellipse cx="${x}" cy="${y}" rx="${width * (0.16 + 0.12 * dice(cloud, i))}" ry="${height * 0.035}" fill="${mist}" opacity=".75" filter="url(#soft)"/>`
        }).join('')
    const trees =
      last && pines
        ? Array.from({ length: Math.round(width / 34) }, (_, tree) => {
            const x = (tree + dice(tree, seed)) * 34
            const foot = level + rise * (0.5 - heightAt(x * 0.75, seed + i)) + 8
            return pine(x, foot, height * (0.07 + 0.07 * dice(tree, seed + 2)), colour)
          }).join('')
        : ''
    return `${gradient(`r${i}`, [colour, last ? colour : mist])}${trees}<path d="M0 ${height}L${points.join('L')}V${height}Z" fill="url(#r${i})"/>${clouds}`
  })
  const light =
    sun &&
    `<radialGradient id="glow"><stop stop-color="${sun.colour}" stop-opacity=".9"/><stop offset="1" stop-color="${sun.colour}" stop-opacity="0"/></radialGradient>
    <circle cx="${sun.x}" cy="${sun.y}" r="${sun.size * 7}" fill="url(#glow)"/><circle cx="${sun.x}" cy="${sun.y}" r="${sun.size}" fill="#FFFBEA"/>`
  return `<filter id="soft" x="-50%" y="-200%" width="200%" height="500%"><feGaussianBlur stdDeviation="${height * 0.022}"/></filter>
    ${gradient('sky', sky)}<rect width="${width}" height="${height}" fill="url(#sky)"/>${light ?? ''}${layers.join('')}`
}
