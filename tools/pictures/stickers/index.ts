import { mkdirSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Page } from 'playwright-core'
import { stickers } from '../../../src/base/stickers.ts'
import { gif, jpeg, png } from '../render.ts'
import type { Picture } from '../style.ts'
import { stickerFont } from './font.ts'
import { drawSticker } from './moods.ts'

const folder = fileURLToPath(new URL('../../../public/sticker/', import.meta.url))
const FRAMES = 12

/** Draws the stickers into their folder, each in the form that its ending tells. */
export async function drawStickers(page: Page, wanted: (name: string) => boolean) {
  const asked = stickers.filter(({ set, file }) => wanted(`sticker/${set}/${file}`))
  const styles = stickerFont()
  for (const { set, file, caption } of asked) {
    const at = (t: number): Picture => ({ width: 240, height: 240, drawing: drawSticker(set, caption, t) })
    const moments = Array.from({ length: FRAMES }, (_, i) => at(i / FRAMES))
    const picture = file.endsWith('gif')
      ? await gif(page, moments, { scale: 0.85, colours: 32, delay: 90, styles })
      : await (file.endsWith('png') ? png : jpeg)(page, at(0), 1, styles)
    mkdirSync(folder + set, { recursive: true })
    writeFileSync(`${folder}${set}/${file}`, picture)
  }
}
