import { createReadStream } from 'node:fs'
import { open } from 'node:fs/promises'
import { countScans, MOST_PIXELS, MOST_SCANS, pictureSize } from '../../src/base/pictureSize'

/** What stands before a picture's size seldom takes a hundredth of it. */
const HEAD = 1024 * 1024

/**
 * Whether a file that begins so is a picture in the form that films have. Cameras write them, and they can be far larger
 * than they say of themselves.
 */
export function isModern(head: Buffer) {
  const length = head.readUInt32BE(0)
  const kinds = head.toString('latin1', 8, length > 8 ? length : head.length)
  return head.toString('latin1', 4, 8) === 'ftyp' && /avi[fs]|hei[cfmsx]|hev[cx]|mif1|msf1/.test(kinds)
}

/**
 * Whether a file takes more than lists can draw: "photo" if it is of a kind that cameras write, which chats show in
 * small, otherwise "bomb".
 */
export async function unpacked(path: string) {
  const data = Buffer.alloc(HEAD)
  const file = await open(path)
  try {
    await file.read(data, 0, HEAD, 0)
  } finally {
    await file.close()
  }
  if (isModern(data)) return 'photo'
  const head = data.toString('latin1')
  const [width, height] = pictureSize(head) ?? bitmapSize(data)
  const isJpeg = head.startsWith('\xff\xd8')
  if (isJpeg && (await hasManyScans(path))) return 'bomb'
  if (width * height <= MOST_PIXELS) return undefined
  return isJpeg ? 'photo' : 'bomb'
}

/** No camera writes such a picture, and whoever opened it would wait for minutes. */
async function hasManyScans(path: string) {
  let scans = 0
  let end = ''
  for await (const part of createReadStream(path, { encoding: 'latin1', highWaterMark: HEAD })) {
    scans += countScans(end + part)
    if (scans > MOST_SCANS) return true
    // A scan's mark has three bytes, and can lie across two parts.
    end = part.slice(-2)
  }
  return false
}

/** Nothing for what is no picture: any text can begin with "BM", but none has so short a second header. */
function bitmapSize(head: Buffer): [width: number, height: number] {
  const length = head.readUInt32LE(14)
  if (head.toString('latin1', 0, 2) !== 'BM' || length < 12 || length > 124) return [0, 0]
  if (length === 12) return [head.readUInt16LE(18), head.readUInt16LE(20)]
  return [head.readInt32LE(18), Math.abs(head.readInt32LE(22))]
}
