/*
 * Draws the wanted stickers through a browser page and writes them below the public sticker
 * folder. Each caption is looked up in its character's moods, drawn as SVG for one moment or for a
 * row of them, and rendered in the format its file ending asks for. Files are written one after
 * another, so a caption without a mood stops the run but leaves the earlier ones on disk.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Page } from 'playwright-core'
import { type Sticker, stickers } from '../../../src/base/stickers.ts'
import { gif, jpeg, png } from '../render.ts'
import type { Picture } from '../style.ts'
import { stickerFont } from './font.ts'
import { bun } from './bun.ts'
import { cat } from './cat.ts'
import { drawBun, drawCat } from './characters.ts'
import { grounds } from './mood.ts'

const folder = fileURLToPath(new URL('../../../public/sticker/', import.meta.url))
const FRAMES = 12

/** Draws the stickers into their folder, each in the form that its ending tells. */
export async function drawStickers(page: Page, wanted: (name: string) => boolean) {
  const asked = stickers.filter(({ set, file }) => wanted(`sticker/${set}/${file}`))
  const styles = stickerFont()
  for (const { set, file, caption } of asked) {
    const at = (t: number): Picture => ({ width: 240, height: 240, drawing: drawSticker(set, caption, t) })
    // The moments run from 0 to 11/12. Moment 1 is left out because a full swing ends where it
    // began and would show the same frame twice.
    const moments = Array.from({ length: FRAMES }, (_, i) => at(i / FRAMES))
    const picture = file.endsWith('gif')
      ? await gif(page, moments, { scale: 0.85, colours: 32, delay: 90, styles })
      : await (file.endsWith('png') ? png : jpeg)(page, at(0), 1, styles)
    mkdirSync(folder + set, { recursive: true })
    writeFileSync(`${folder}${set}/${file}`, picture)
  }
}

const characters = { b: { moods: bun, draw: drawBun }, p: { moods: cat, draw: drawCat } }

/** The sticker at a moment from 0 to 1, in a square of 240. */
function drawSticker(set: Sticker['set'], caption: string, t: number) {
  const { moods, draw } = characters[set]
  const mood = moods[caption]
  if (!mood) throw new Error(`nobody has said how ${caption} looks`)
  // The ground colours the background here; only the remaining fields go to the character.
  const { ground, ...look } = typeof mood === 'function' ? mood(t) : mood
  return `<rect width="240" height="240" fill="${grounds[ground]}"/>
    <g transform="translate(8 -3) scale(.935)">${draw(look)}</g>
    <text x="120" y="228" font-family="ZCOOL KuaiLe" font-size="43" text-anchor="middle" letter-spacing="2" fill="#54301F"
      stroke="#fff" stroke-width="9" stroke-linejoin="round" paint-order="stroke">${caption}</text>`
}
