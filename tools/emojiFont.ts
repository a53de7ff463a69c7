/**
 * Cuts the emoji that the app shows or offers out of a whole font: `npx tsx tools/emojiFont.ts`, after a new one has come
 * into the sources. The result is committed, with the font's licence. What cuts is Python's, since no package of ours
 * keeps the colours: `pip install fonttools brotli`.
 */
import { execFileSync } from 'node:child_process'
import { copyFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import { root, sources } from './sources.ts'

const whole = fileURLToPath(import.meta.resolve('twemoji-colr-font/twemoji.woff2'))
const text = [...sources('src', 'server').values()].join('')
/** with what joins several to one; a sign that is a letter unless it is told otherwise stays one */
const emoji = new Set(
  text.match(/(?=\p{Extended_Pictographic})(\p{Emoji_Presentation}|.(?=\ufe0f))|\u200d/gu),
)

const result = `${root}public/static/emoji`
const file = ['--flavor=woff2', `--output-file=${result}.woff2`]
// Beside an emoji that it has, browsers take from it also the box for one that it lacks.
const options = [`--text=${[...emoji].join('')}`, '--notdef-outline', ...file]
execFileSync('python3', ['-m', 'fontTools.subset', whole, ...options], { stdio: 'inherit' })
copyFileSync(`${dirname(whole)}/LICENSE`, `${result}.LICENSE.md`)
/** Browsers take the font for nothing else: with a frame that it lacks, the digit inside would be missing too. */
const range = [...emoji].map((letter) => `U+${letter.codePointAt(0)!.toString(16)}`)
writeFileSync(`${result}.txt`, range.sort().join())
