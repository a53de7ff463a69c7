import { importsEnded } from '@/base/appFiles'

/** Shows emoji on machines without a font for them: just those that the app itself shows or offers. */
export async function fetchEmojiFont() {
  // Fonts of letters have 😀 as well.
  if (isDrawnInColour('🌈')) return
  const unicodeRange = await (await fetch('/static/emoji.txt')).text()
  await importsEnded()
  const font = new FontFace(NAME, 'url(/static/emoji.woff2)', { unicodeRange })
  document.fonts.add(await font.load())
  // As the first one: browsers remember what all the others couldn't draw.
  const { documentElement: root } = document
  root.style.setProperty('--font', `${NAME}, ${getComputedStyle(root).getPropertyValue('--font')}`)
}

const NAME = 'TessalyEmoji'
const SIDE = 20

/** What a machine can't draw is an empty box, in the colour of letters. */
function isDrawnInColour(letter: string) {
  const context = Object.assign(document.createElement('canvas'), { width: SIDE, height: SIDE }).getContext(
    '2d',
  )
  if (!context) return true
  Object.assign(context, { font: `${SIDE}px sans-serif`, textBaseline: 'top' })
  context.fillText(letter, 0, 0)
  const { data } = context.getImageData(0, 0, SIDE, SIDE)
  return data.some((red, i) => i % 4 === 0 && red !== data[i + 2])
}
