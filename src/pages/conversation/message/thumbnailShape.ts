import type { Size } from './mediaSize'

const LARGE = 10

/** What is known of a picture from its thumbnail alone: the ratio of its sides. */
export function shapeOf(thumbnail?: string): Size | undefined {
  const size = jpegSize(thumbnail)
  return size && { width: size.width * LARGE, height: size.height * LARGE }
}

/** The sizes that a JPEG in base64 names in its head; nothing for anything else. */
function jpegSize(base64 = ''): Size | undefined {
  let bytes: string
  try {
    bytes = atob(base64)
  } catch {
    return undefined
  }
  const two = (at: number) => bytes.charCodeAt(at) * 256 + bytes.charCodeAt(at + 1)
  if (two(0) !== 0xffd8) return undefined
  // Segments follow one another; the one that begins the picture has its sizes.
  for (let at = 2; at + 9 < bytes.length; at += 2 + two(at + 2)) {
    const kind = two(at) - 0xff00
    if (kind >= 0xc0 && kind <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(kind)) {
      return { width: two(at + 7), height: two(at + 5) }
    }
  }
  return undefined
}
