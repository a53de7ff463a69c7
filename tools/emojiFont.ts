/**
 * Cuts the emoji that the app shows or offers out of a whole font: `npx tsx tools/emojiFont.ts`, after a new one has come
 * into the sources. The result is committed, with the font's licence.
 */
import { copyFileSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import subset from 'subset-font'
import { root, sources } from './sources.ts'

const whole = fileURLToPath(import.meta.resolve('twemoji-colr-font/twemoji.woff2'))
const text = [...sources('src', 'server').values()].join('')
/** with what joins several to one */
const emoji = new Set(text.match(/\p{Extended_Pictographic}|\u200d|\ufe0f/gu))

const folder = `${root}public/static/`
writeFileSync(
  `${folder}emoji.woff2`,
  await subset(readFileSync(whole), [...emoji].join(''), { targetFormat: 'woff2' }),
)
copyFileSync(`${dirname(whole)}/LICENSE`, `${folder}emoji.LICENSE.md`)
