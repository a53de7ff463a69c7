/** So begins the name under which the server keeps a photo that takes long to draw: only chats show it, in small. */
export const PHOTO = 'big-photo-'

/** As browsers read an address. */
export const withoutBlanks = (url: string) => url.replace(/[\0- ]+/g, '')
export const isPhoto = (url: string) => withoutBlanks(url).includes(PHOTO)

/** The server takes none larger, but for photos: a few kilobytes can unpack to more than a phone holds. */
export const MOST_PIXELS = 50_000_000

/** A JPEG is drawn anew for each of its scans. Cameras write one, and what sharpens while it loads has about ten. */
export const MOST_SCANS = 50
export const countScans = (data: string) => data.split('\xff\xda\0').length - 1

/**
 * How large a PNG, JPEG, GIF or WebP is drawn, from its first bytes as characters: not a number where these don't tell.
 * Nothing for all else.
 */
export function pictureSize(head: string): [width: number, height: number] | undefined {
  const byte = (at: number) => head.charCodeAt(at)
  const big = (at: number) => byte(at) * 256 + byte(at + 1)
  const little = (at: number) => byte(at) + byte(at + 1) * 256

  if (head.startsWith('\x89PNG')) return [big(16) * 65536 + big(18), big(20) * 65536 + big(22)]
  if (head.startsWith('\xff\xd8')) {
    // What stands between the parts is passed over, as browsers do.
    const part = /\xff[^\xff]/g
    part.lastIndex = 2
    while (part.test(head)) {
      const at = part.lastIndex
      const kind = byte(at - 1)
      if (kind >= 0xc0 && kind <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(kind))
        return [big(at + 5), big(at + 3)]
      // These have no length.
      if (kind > 1 && (kind < 0xd0 || kind > 0xd9)) part.lastIndex += big(at) || head.length
    }
    return [NaN, NaN]
  }
  if (/^GIF8[79]a/.test(head)) {
    // The first picture enlarges the whole, and may stand behind any number of other blocks.
    let at = byte(10) & 0x80 ? 13 + (6 << (byte(10) & 7)) : 13
    for (; head[at] === '!'; at++) for (at += 2; byte(at); at += byte(at) + 1);
    return [Math.max(little(6), little(at + 5)), Math.max(little(8), little(at + 7))]
  }
  if (head.startsWith('WEBPVP8', 8)) {
    if (head[15] === 'X') return [little(24) + byte(26) * 65536 + 1, little(27) + byte(29) * 65536 + 1]
    if (head[15] === ' ') return [little(26) & 0x3fff, little(28) & 0x3fff]
    return [(little(21) & 0x3fff) + 1, (((little(22) >> 6) | (byte(24) << 10)) & 0x3fff) + 1]
  }
}
