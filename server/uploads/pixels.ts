import { open } from 'node:fs/promises'

/** What stands before a picture's size seldom takes a hundredth of it. */
const HEAD = 1024 * 1024

/** How many pixels a picture unpacks to. 0 for photos, which take their room on the disk too, and all other files. */
export async function pixelsOf(path: string) {
  const head = Buffer.alloc(HEAD)
  const file = await open(path)
  try {
    await file.read(head, 0, HEAD, 0)
  } finally {
    await file.close()
  }
  const begins = head.toString('latin1', 0, 16)
  if (begins.startsWith('\x89PNG')) return head.readUInt32BE(16) * head.readUInt32BE(20)
  if (begins.startsWith('GIF8')) return gifPixels(head)
  if (begins.startsWith('RIFF') && begins.startsWith('WEBP', 8)) return webpPixels(head, begins.slice(12))
  if (begins.startsWith('BM')) return Math.abs(head.readInt32LE(18) * head.readInt32LE(22))
  return 0
}

/** Browsers enlarge the whole for its first picture, which may stand behind any number of other blocks. */
function gifPixels(head: Buffer) {
  const whole = head.readUInt16LE(6) * head.readUInt16LE(8)
  const look = head[10]!
  let at = 13 + (look & 0x80 ? 3 * 2 ** ((look & 7) + 1) : 0)
  while (head[at] === 0x21) {
    for (at += 2; head[at]; at += head[at]! + 1);
    at++
  }
  if (at + 9 > head.length) return Infinity
  return head[at] === 0x2c ? Math.max(whole, head.readUInt16LE(at + 5) * head.readUInt16LE(at + 7)) : whole
}

function webpPixels(head: Buffer, kind: string) {
  if (kind === 'VP8X') return (head.readUIntLE(24, 3) + 1) * (head.readUIntLE(27, 3) + 1)
  const side = (bits: number) => bits & 0x3fff
  if (kind === 'VP8 ') return side(head.readUInt16LE(26)) * side(head.readUInt16LE(28))
  const bits = head.readUInt32LE(21)
  return (side(bits) + 1) * (side(bits >>> 14) + 1)
}
