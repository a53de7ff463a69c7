import { readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { crc32 } from 'node:zlib'
import { expect, test } from 'vitest'
import { ownPicture } from '../base/ownPicture'
import { testApp } from '../testApp'
import { uploads, uploadsFolder } from '.'

const { fetch, ctx } = await testApp([uploads], 'an')

async function upload(name: string, content: Buffer) {
  const form = new FormData()
  form.append('file', new Blob([new Uint8Array(content)]), name)
  const headers = { authorization: 'Bearer an' }
  const answer = await fetch('http://localhost/ossfile/upload', { method: 'POST', headers, body: form })
  return (await answer.json()) as { code: number; data: string }
}
const kept = ({ data }: { data: string }) => readFileSync(join(uploadsFolder(ctx.dataDir), basename(data)))

const bytes = (...parts: (string | number[] | Buffer)[]) =>
  Buffer.concat(
    parts.map((part) => (typeof part === 'string' ? Buffer.from(part, 'latin1') : Buffer.from(part))),
  )
const u16 = (...numbers: number[]) => numbers.flatMap((n) => [n & 255, n >> 8])
const u32 = (n: number) => [n >>> 24, (n >>> 16) & 255, (n >>> 8) & 255, n & 255]

/** A camera's notes: which way up the picture is and, unless it is blank, the latitude: 31° 14' 0". */
function notes(hasPlace: boolean, head = 'II*\0') {
  const up = u16(0x112, 3, 1, 0, 6, 0)
  const whole = bytes(head, u16(8, 0), u16(2), up, u16(0x8825, 4, 1, 0, 38, 0), u16(0, 0))
  const place = bytes(u16(1), u16(2, 5, 3, 0, 56, 0), u16(0, 0), u16(31, 0, 1, 0, 14, 0, 1, 0, 0, 0, 1, 0))
  return bytes(whole, hasPlace ? place : Buffer.alloc(place.length), 'more')
}

const xml = (hasPlace: boolean) => {
  const place = `exif:GPSLatitude="31,14N" drone-x:Latitude="+31.23" <exif:GPSAltitude>4</exif:GPSAltitude>`
  return `<x tiff:Make="a" ${hasPlace ? place : place.replace(/[^ ]/g, ' ')}>`
}
const pngPart = (kind: string, data: Buffer) => {
  const named = bytes(kind, data)
  return bytes(u32(data.length), named, u32(crc32(named)))
}
const box = (kind: string, ...content: (string | number[] | Buffer)[]) => {
  const whole = bytes(kind, ...content)
  return bytes(u32(whole.length + 4), whole)
}

const film = (hasPlace: boolean, isApple: boolean) => {
  const place = '+31.2304+121.4737/'
  const words = hasPlace ? place : ' '.repeat(place.length)
  const own = hasPlace ? box('\xa9xyz', [0, 18, 0, 0], place) : box('free', Buffer.alloc(22))
  const value = box('data', u32(1), u32(0), words)
  // What looks like a place among the pictures is none.
  return bytes(
    box('ftyp', 'qt  '),
    box('moov', box('udta', isApple ? value : own)),
    box('mdat', box('\xa9xyz', place)),
  )
}

test.each<[name: string, file: (hasPlace: boolean) => Buffer]>([
  ['a.jpg', (has) => bytes([0xff, 0xd8, 0xff, 0xe1, 0, 99], 'Exif\0\0', notes(has), xml(has), 'light')],
  [
    'a.png',
    (has) => {
      const begin = bytes('\x89PNG\r\n\x1a\n', pngPart('IHDR', bytes(u32(9), u32(9))))
      // as programs write them that make a PNG of a photo
      const latitude = has ? 'exif:GPSLatitude\x0031/1' : 'Comment\0'.padEnd(21)
      const packed = has ? 'Raw profile type exif\0\0x\x9c' : 'Comment\0'.padEnd(25)
      const takenOver = [pngPart('tEXt', bytes(latitude)), pngPart(has ? 'zTXt' : 'tEXt', bytes(packed))]
      const title = pngPart('tEXt', bytes('Title\0GPS'))
      return bytes(begin, pngPart('eXIf', notes(has)), ...takenOver, title)
    },
  ],
  ['a.webp', (has) => bytes('RIFF', u32(0), 'WEBPVP8X', u32(0), u32(0), u32(0), 'EXIF', u32(0), notes(has))],
  ['a.heic', (has) => bytes(box('ftyp', 'heic'), box('mdat', 'light', u32(6), 'Exif\0\0', notes(has)))],
  ['a.avif', (has) => bytes(box('ftyp', 'avif'), box('mdat', 'light', u32(0), notes(has)))],
  ['a.dng', (has) => notes(has)],
  ['a.rw2', (has) => notes(has, 'IIU\0')],
  ['a.orf', (has) => notes(has, 'IIRO')],
  ['a.raf', (has) => bytes('FUJIFILMCCD-RAW ', [0xff, 0xd8], 'Exif\0\0', notes(has))],
  [
    'a.cr3',
    (has) => {
      const latitude = bytes(u16(1, 2, 5, 3, 0, 26, 0, 0, 0), u16(31, 0, 1, 0, 14, 0, 1, 0, 0, 0, 1, 0))
      const place = has ? latitude : Buffer.alloc(latitude.length)
      return bytes(box('ftyp', 'crx '), box('moov', box('uuid', box('CMT4', 'II*\0', u16(8, 0), place))))
    },
  ],
  ['a.mp4', (has) => film(has, false)],
  ['a.mov', (has) => film(has, true)],
])('where %s was taken is cut out, and nothing else', async (name, file) => {
  // Browsers look at what it is, and not at its name.
  for (const called of [name, 'photo', 'a.jfif'])
    expect(kept(await upload(called, file(true))).equals(file(false))).toBe(true)
  const paper = bytes('%PDF-1.7\n', file(true))
  expect(kept(await upload(name, paper)).equals(paper)).toBe(true)
})

const SIDE = 16_000
test.each([
  ['a PNG', (side: number) => bytes('\x89PNG\r\n\x1a\n', u32(13), 'IHDR', u32(side), u32(side))],
  ['a GIF', (side: number) => bytes('GIF89a', u16(side, side), [0, 0, 0, 0x2c])],
  [
    'a GIF that says so late',
    (side: number) =>
      bytes(
        'GIF89a',
        u16(1, 1),
        [0x80, 0, 0],
        'colour',
        [0x21, 0xfe, 2, 1, 1, 0, 0x2c],
        u16(0, 0, side, side),
      ),
  ],
  ['a WebP', (side: number) => bytes('RIFF    WEBPVP8 ', u32(0), u32(0), [0, 0], u16(side, side))],
  [
    'a large WebP',
    (side: number) => bytes('RIFF    WEBPVP8X', u32(0), u32(0), u16(side), [0], u16(side), [0]),
  ],
  [
    'a sharp WebP',
    (side: number) => {
      const bits = Buffer.alloc(4)
      bits.writeUInt32LE(side + side * 2 ** 14)
      return bytes('RIFF    WEBPVP8L', u32(0), [0x2f], bits)
    },
  ],
  [
    'a BMP',
    (side: number) => bytes('BM', u32(0), u32(0), u32(0), u16(40, 0), u16(side, 0), u16(side, 0, 1, 24)),
  ],
  ['an old BMP', (side: number) => bytes('BM', u32(0), u32(0), u32(0), u16(12, 0), u16(side, side, 1, 24))],
])('%s of a few bytes that fills a phone is refused', async (_, picture) => {
  // Browsers look at what it is, and not at its name.
  for (const name of ['a.png', 'a.txt']) {
    expect((await upload(name, picture(SIDE))).code).toBe(413)
    expect((await upload(name, picture(7000))).code).toBe(200)
  }
})

test.each(['BMI,height,weight,date\n21.5,172,63.6,2026-12-01\n', 'GIF8 或 PNG？两种都可以，请尽快发给我。'])(
  'a text is no picture: %s',
  async (text) => expect((await upload('a.csv', Buffer.from(text))).code).toBe(200),
)

const jpeg = (side: number) =>
  bytes([0xff, 0xd8, 0xff, 0xe1, 0, 4, 1, 2], 'noise', [0xff, 0xff, 0xc0, 0, 17, 8], u32(side * 65537))
const scans = (many: number) => bytes(jpeg(7000), Buffer.alloc(2 ** 20), '\xff\xda\0\x08\x01'.repeat(many))
test('a JPEG that is drawn thousands of times is refused', async () => {
  expect((await upload('a.jpg', scans(4000))).code).toBe(413)
})

test.each([
  ['a JPEG with more pixels than lists can draw', jpeg(16_000), true],
  ['a JPEG that ends too soon', bytes([0xff, 0xd8, 0xff, 0xe1]), true],
  ['an ordinary JPEG', jpeg(7000), false],
  ['a JPEG that sharpens while it loads', scans(12), false],
  ['an AVIF', bytes(box('ftyp', 'mif1', u32(0), 'avif'), box('ispe', u32(0), u32(9), u32(9))), true],
  ['a HEIC', box('ftyp', 'heic', u32(0)), true],
  ['a film', box('ftyp', 'isom', u32(0), 'avc1'), false],
])('%s is taken, and is a portrait or not', async (_, picture, isForChats) => {
  const { code, data } = await upload('a-16000x16000.jpg', picture)
  expect(code).toBe(200)
  const portrait = () => ownPicture(data)
  if (isForChats) expect(portrait).toThrow('图片太大，请换一张')
  else expect(portrait()).toBe(new URL(data).pathname)
  const asked = await Promise.all([data, data.replace('-', '%2D')].map((url) => fetch(url)))
  expect(asked.map(({ status }) => status)).toEqual([200, 404])
})
