import { encode } from 'uqr'

/** Around the code nothing else may stand, as wide as four of its points. */
const QUIET = 4
/** The picture in the middle may hide this part of a side: the highest level of correction makes up for it. */
const MIDDLE = 0.26

/** The dark points of a code as a path in a square of `size`, without those under the picture in its middle. */
export function qrPath(text: string) {
  const { data, size } = encode(text, { ecc: 'H', border: QUIET })
  const hidden = ((size - 2 * QUIET) * MIDDLE) / 2
  const isHidden = (place: number) => Math.abs(place + 0.5 - size / 2) < hidden
  let path = ''
  data.forEach((row, y) =>
    row.forEach((dark, x) => {
      if (dark && !(isHidden(x) && isHidden(y))) path += `M${x} ${y}h1v1h-1z`
    }),
  )
  return { path, size, middle: 2 * hidden - 1 }
}

/** Scanners see light points no better than the white between them. */
const LIGHTEST = 0.3

/** The colour itself where a scanner can tell it from white, else a darker one of its kind. */
export function scannable(colour: string) {
  const parts = [1, 3, 5].map((at) => (parseInt(colour.slice(at, at + 2), 16) / 255) ** 2.2)
  const light = parts[0]! * 0.2126 + parts[1]! * 0.7152 + parts[2]! * 0.0722
  const part = Math.min(1, LIGHTEST / light)
  const hex = (value: number) => Math.round((value * part) ** (1 / 2.2) * 255).toString(16)
  return `#${parts.map((value) => hex(value).padStart(2, '0')).join('')}`
}
