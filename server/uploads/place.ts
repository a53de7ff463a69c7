import { type FileHandle, open } from 'node:fs/promises'
import { crc32 } from 'node:zlib'
import { isModern } from './pixels'

/** So begin the notes that cameras write into pictures, and raw photos, which are such notes as a whole. */
const heads = ['II*\0', 'MM\0*', 'IIU\0', 'IIRO', 'IIRS', 'MMOR']
/** So begin the photos and films that cameras write. */
const picture = /^(\xff\xd8|\x89PNG|RIFF.{4}WEBP|FUJIFILMCCD-RAW)/s
const film = /^.{4}(ftyp|moov|mdat|wide|free|skip)/s
/** What a camera writes beside its pictures is far smaller. */
const MOST = 64 * 1024 * 1024

/** Cuts out of a photo or a film where it was taken. All else stays as it is, and where it is. */
export async function forgetPlace(path: string) {
  const file = await open(path, 'r+')
  try {
    const { size } = await file.stat()
    const head = Buffer.alloc(1024)
    await file.read(head, 0, head.length, 0)
    const start = head.toString('latin1')
    const isPicture = picture.test(start) || heads.includes(start.slice(0, 4)) || isModern(head)
    if (!isPicture && !film.test(start)) return
    for (const [from, length] of isPicture ? [[0, size] as const] : await notesOf(file, size)) {
      const data = Buffer.alloc(Math.min(length, MOST))
      await file.read(data, 0, data.length, from)
      if (blankPlaces(data)) await file.write(data, 0, data.length, from)
    }
  } finally {
    await file.close()
  }
}

/** The parts of a film that hold no pictures: where they begin, and how long they are. */
async function notesOf(file: FileHandle, size: number) {
  const notes: [from: number, length: number][] = []
  const head = Buffer.alloc(16)
  for (let at = 0, parts = 0; at < size && parts < 1000; parts++) {
    await file.read(head, 0, 16, at)
    const short = head.readUInt32BE(0)
    const length = short === 1 ? Number(head.readBigUInt64BE(8)) : short || size - at
    if (length < 8) break
    if (/moov|meta|uuid|udta/.test(head.toString('latin1', 4, 8)))
      notes.push([at, Math.min(length, size - at)])
    at += length
  }
  return notes
}

/** Where a mark stands. More often than any camera writes it, it isn't looked for. */
function* placesOf(mark: string, data: Buffer) {
  for (let at = -1, times = 0; times < 100; times++) {
    at = data.indexOf(mark, at + 1, 'latin1')
    if (at < 0) return
    yield at
  }
}

/** Whether there was any. */
function blankPlaces(data: Buffer) {
  let found = false
  const blank = (from: number, length: number, sign = '\0') => {
    data.fill(sign, from, Math.min(from + length, data.length))
    found = true
  }
  const blankWords = (from: number, words: RegExp) => {
    const [written] = words.exec(data.toString('latin1', from, from + 300)) ?? []
    if (written) blank(from, written.length, ' ')
  }

  for (const head of heads) {
    for (const start of placesOf(head, data)) {
      const notes = data.subarray(start, start ? start + 0xffff : undefined)
      // Some raw photos have notes of their own for it.
      const isPlace = data.toString('latin1', Math.max(0, start - 4), start) === 'CMT4'
      for (const [from, length] of positionIn(notes, isPlace)) blank(start + from, length)
    }
  }
  // The same as XML: an attribute, or an element. Drones write it once more, under names of their own.
  for (const name of [':GPS', ':Gps', ':Latitude', ':Longitude']) {
    for (const at of placesOf(name, data)) {
      const [whose] = /[\w-]*$/.exec(data.toString('latin1', Math.max(0, at - 20), at))!
      const start = at - whose.length
      blankWords(start, /^[\w:-]+="[^"<]*"/)
      if (data[start - 1] === 0x3c) blankWords(start - 1, /^<([\w:-]+)>[^<]*<\/\1>/)
    }
  }
  // A film's own box for it, which becomes an empty one.
  for (const box of ['\xa9xyz', 'loci']) {
    for (const at of placesOf(box, data)) {
      const length = at < 4 ? 0 : data.readUInt32BE(at - 4)
      if (length < 12 || length > 1000) continue
      blank(at + 4, length - 8)
      data.write('free', at, 'latin1')
    }
  }
  // Or a value among others: "+31.2304+121.4737+010.000/"
  for (const at of placesOf('data\0\0\0\x01', data))
    blankWords(at + 12, /^[+-][\d.]+[+-][\d.]+([+-][\d.]+)?(CRS\w+)?\//)

  const isPng = data.toString('latin1', 0, 4) === '\x89PNG'
  return (isPng && mendPng(data)) || found
}

const POSITION = 0x8825
/** No value of a position is longer, in bytes. */
const LONGEST = 1000
/** bytes that a value takes, by its type */
const sizes = [0, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8]

/** Where a camera's notes hold the position: the list of its values, which becomes an empty one, and those beside it. */
function positionIn(notes: Buffer, isPlace: boolean): [from: number, length: number][] {
  const isLittle = notes[0] === 0x49
  const short = (at: number) => (isLittle ? notes.readUInt16LE(at) : notes.readUInt16BE(at))
  const long = (at: number) => (isLittle ? notes.readUInt32LE(at) : notes.readUInt32BE(at))
  const entries = (list: number) => Array.from({ length: short(list) }, (_, i) => list + 2 + 12 * i)
  try {
    const first = long(4)
    const pointer = entries(first).find((entry) => short(entry) === POSITION)
    if (!pointer && !isPlace) return []
    const list = pointer ? long(pointer + 8) : first
    const values = entries(list)
    const beside = values.flatMap((entry): [number, number][] => {
      const length = (sizes[short(entry + 2)] ?? 0) * long(entry + 4)
      const from = long(entry + 8)
      return length > 4 && length <= LONGEST && from + length <= notes.length ? [[from, length]] : []
    })
    return [[list, 2 + 12 * values.length], ...beside]
  } catch {
    // Notes that lead nowhere tell nobody anything.
    return []
  }
}

/** So begin the notes that a PNG has taken over from a picture of another kind: one as a text, or all of them packed. */
const takenOver = /^[itz][TE]Xt(\w+:GPS\w*\0|Raw profile type \w+\0|XML:com\.adobe\.xmp\0[^\0])/

const EMPTY = 'tEXtComment\0'

/**
 * Empties those notes, and answers whether there were any. Each part ends in its checksum; a wrong one would cost the
 * picture its other notes too.
 */
function mendPng(png: Buffer) {
  let found = false
  for (let at = 8; at + 12 <= png.length;) {
    const end = at + 8 + png.readUInt32BE(at)
    if (end + 4 > png.length) break
    const head = png.toString('latin1', at + 4, Math.min(at + 100, end))
    if (takenOver.test(head)) {
      png.fill(' ', at + 4, end)
      png.write(EMPTY, at + 4)
      found = true
    }
    if (/^(eXIf|[itz][TE]Xt)/.test(head)) png.writeUInt32BE(crc32(png.subarray(at + 4, end)), end)
    at = end + 4
  }
  return found
}
