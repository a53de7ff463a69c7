import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Page } from 'playwright-core'
import { jpeg, svg } from '../render.ts'
import type { Picture } from '../style.ts'
import { clouds, FILM, photos, posted, rain, RAIN } from './photos.ts'
import { routeMap, routeSheet } from './route.ts'

const folder = fileURLToPath(new URL('../../../server/seed/files/', import.meta.url))
const encoder = new URL('../../../node_modules/mediabunny/dist/bundles/mediabunny.min.cjs', import.meta.url)
/** of the small picture that travels in a message */
const SMALL = 96

/** Makes what the people of the scene send to each other. */
export async function drawScene(page: Page, wanted: (name: string) => boolean) {
  mkdirSync(folder, { recursive: true })
  const pictures = { ...photos, route: routeMap }
  for (const [name, picture] of Object.entries(pictures)) {
    if (!wanted(`seed/${name}.jpg`)) continue
    writeFileSync(`${folder}${name}.jpg`, await jpeg(page, picture, 1))
    writeFileSync(`${folder}${name}.small.jpg`, await small(page, picture))
  }
  for (const [name, picture] of Object.entries(posted)) {
    if (wanted(`seed/${name}.jpg`)) writeFileSync(`${folder}${name}.jpg`, await jpeg(page, picture, 1))
  }
  if (wanted('seed/route.pdf')) {
    await page.setContent(routeSheet)
    // As wide as a phone, where it is read.
    const sheet = { width: '400px', height: '860px', margin: { top: '24px', right: '20px', left: '20px' } }
    writeFileSync(`${folder}route.pdf`, await page.pdf({ ...sheet, printBackground: true }))
  }
  if (wanted('seed/clouds.webm')) {
    writeFileSync(`${folder}clouds.small.jpg`, await small(page, clouds(0.5), 190))
    writeFileSync(`${folder}clouds.first.jpg`, await jpeg(page, clouds(0), 1))
    writeFileSync(`${folder}clouds.webm`, await film(page, clouds, FILM))
  }
  if (wanted('seed/rain.webm')) {
    writeFileSync(`${folder}rain.first.jpg`, await jpeg(page, rain(0), 1))
    writeFileSync(`${folder}rain.webm`, await film(page, rain, RAIN))
  }
}

const small = (page: Page, picture: Picture, side = SMALL) =>
  jpeg(page, picture, side / Math.max(picture.width, picture.height))

async function film(page: Page, at: (t: number) => Picture, { seconds, ...size }: typeof FILM) {
  const count = seconds * size.rate
  const frames = Array.from({ length: count }, (_, i) => svg(at(i / count)))
  // Browsers make films for pages of this machine only.
  await page.route('http://localhost/film', (route) => route.fulfill({ body: '' }))
  await page.goto('http://localhost/film')
  await page.addScriptTag({ content: readFileSync(encoder, 'utf8') })
  const bytes = await page.evaluate(
    async ({ frames, width, height, rate }) => {
      const { Output, WebMOutputFormat, BufferTarget, CanvasSource } = Reflect.get(globalThis, 'Mediabunny')
      const canvas = new OffscreenCanvas(width, height)
      const context = canvas.getContext('2d')!
      const target = new BufferTarget()
      const output = new Output({ format: new WebMOutputFormat(), target })
      const source = new CanvasSource(canvas, { codec: 'vp9', bitrate: 350_000 })
      output.addVideoTrack(source, { frameRate: rate })
      await output.start()
      for (const [i, drawing] of frames.entries()) {
        const picture = new Image()
        picture.src = `data:image/svg+xml,${encodeURIComponent(drawing)}`
        await picture.decode()
        context.drawImage(picture, 0, 0)
        await source.add(i / rate, 1 / rate)
      }
      await output.finalize()
      return [...new Uint8Array(target.buffer)]
    },
    { frames, ...size },
  )
  return Uint8Array.from(bytes)
}
