import { crc32, deflateSync } from 'node:zlib'
import gifenc from 'gifenc'
import type { Page } from 'playwright-core'
import type { Picture } from './style.ts'

export function svg({ width, height, drawing }: Picture, scale = 1) {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width * scale}" height="${height * scale}" viewBox="0 0 ${width} ${height}">${drawing}</svg>`
}

/** Draws pictures in the page; `styles` hold the fonts that they need. */
async function draw(page: Page, pictures: Picture[], scale: number, styles = '') {
  const drawings = pictures.map((picture) => svg(picture, scale)).join('')
  await page.setContent(`<style>body{margin:0;background:none}svg{display:block}${styles}</style>${drawings}`)
  await page.evaluate(() => document.fonts.ready)
}

const clip = ({ width, height }: Picture, scale: number) => ({
  x: 0,
  y: 0,
  width: Math.round(width * scale),
  height: Math.round(height * scale),
})

export async function png(page: Page, picture: Picture, scale: number, styles?: string) {
  await draw(page, [picture], scale, styles)
  return page.screenshot({ clip: clip(picture, scale), fullPage: true, omitBackground: true })
}

async function pixelsOf(page: Page, shot: Buffer) {
  const pixels = await page.evaluate(async (base64) => {
    const bitmap = await createImageBitmap(await (await fetch(`data:image/png;base64,${base64}`)).blob())
    const context = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')!
    context.drawImage(bitmap, 0, 0)
    return [...context.getImageData(0, 0, bitmap.width, bitmap.height).data]
  }, shot.toString('base64'))
  return Uint8ClampedArray.from(pixels)
}

/** In its sixteen commonest colours, for scripts that carry pictures. Nothing in it is transparent, its width is even. */
export async function smallPng(page: Page, picture: Picture, scale: number) {
  const { width, height } = clip(picture, scale)
  const pixels = await pixelsOf(page, await png(page, picture, scale))
  const uses = new Map<string, number>()
  for (let i = 0; i < pixels.length; i += 4) {
    const colour = pixels.subarray(i, i + 3).join()
    uses.set(colour, (uses.get(colour) ?? 0) + 1)
  }
  const commonest = [...uses].sort(([, a], [, b]) => b - a).slice(0, 16)
  const palette = commonest.map(([colour]) => colour.split(',').map(Number))
  const indexes: Uint8Array = gifenc.applyPalette(pixels, palette)
  const bytes = Array.from({ length: height }, (_, y) => {
    const row = indexes.subarray(y * width, (y + 1) * width)
    return [0, ...Array.from({ length: width / 2 }, (_, i) => (row[2 * i]! << 4) | row[2 * i + 1]!)]
  }).flat()

  const [bitDepth, indexed] = [4, 3]
  const header = Buffer.from([0, 0, 0, width, 0, 0, 0, height, bitDepth, indexed, 0, 0, 0])
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    pngChunk('IHDR', header),
    pngChunk('PLTE', Buffer.from(palette.flat())),
    pngChunk('IDAT', deflateSync(Buffer.from(bytes), { level: 9 })),
    pngChunk('IEND', Buffer.alloc(0)),
  ])
}

function pngChunk(type: string, data: Buffer) {
  const [length, check] = [Buffer.alloc(4), Buffer.alloc(4)]
  const content = Buffer.concat([Buffer.from(type), data])
  length.writeUInt32BE(data.length)
  check.writeUInt32BE(crc32(content))
  return Buffer.concat([length, content, check])
}

export async function jpeg(page: Page, picture: Picture, scale: number, styles?: string) {
  await draw(page, [picture], scale, styles)
  return page.screenshot({ clip: clip(picture, scale), fullPage: true, type: 'jpeg', quality: 84 })
}

interface Film {
  scale: number
  colours: number
  /** of each frame, in milliseconds */
  delay: number
  styles?: string
}

/** A moving picture. What stays the same from frame to frame is written once. */
export async function gif(page: Page, frames: Picture[], { scale, colours, delay, styles }: Film) {
  const { width, height } = clip(frames[0]!, scale)
  await draw(page, frames, scale, styles)
  const whole = { x: 0, y: 0, width, height: height * frames.length }
  const shot = await page.screenshot({ clip: whole, fullPage: true })
  const rgba = await pixelsOf(page, shot)
  const { GIFEncoder, quantize, applyPalette } = gifenc
  const palette = quantize(rgba, colours - 1)
  const indexes: Uint8Array = applyPalette(rgba, palette)
  const transparentIndex = palette.length
  palette.push([0, 0, 0])
  const encoder = GIFEncoder()
  const size = width * height
  for (let start = 0; start < indexes.length; start += size) {
    const frame = indexes.slice(start, start + size)
    if (start) {
      const before = indexes.subarray(start - size, start)
      before.forEach((index, i) => frame[i] === index && (frame[i] = transparentIndex))
    }
    const first = start === 0 && { palette }
    encoder.writeFrame(frame, width, height, {
      ...first,
      delay,
      transparent: start > 0,
      transparentIndex,
      dispose: 1,
    })
  }
  encoder.finish()
  return encoder.bytes() as Uint8Array
}
