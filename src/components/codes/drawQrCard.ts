import { colourOf, firstCharacter, tonesOf } from '@/services/letterPortrait'
import { qrPath } from './qrCode'

interface Card {
  text: string
  name: string
  portrait?: string
  note?: string
  tip: string
  colour: string
}

const [WIDTH, HEIGHT, CODE] = [300, 440, 240]

/** The card as a picture to keep, three times as fine as on the screen. */
export async function drawQrCard({ text, name, portrait, note, tip, colour }: Card): Promise<Blob> {
  const canvas = Object.assign(document.createElement('canvas'), { width: WIDTH * 3, height: HEIGHT * 3 })
  const pen = canvas.getContext('2d')!
  pen.scale(3, 3)
  pen.textAlign = 'center'
  pen.textBaseline = 'middle'
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, WIDTH, HEIGHT)

  const picture = portrait ? await load(portrait).catch(() => undefined) : undefined
  const drawPortrait = (x: number, y: number, size: number) => {
    pen.save()
    pen.beginPath()
    pen.roundRect(x, y, size, size, size / 8)
    pen.clip()
    if (picture) pen.drawImage(picture, ...square(picture), x, y, size, size)
    else {
      const { paper, ink } = tonesOf(colourOf(name))
      pen.fillStyle = paper
      pen.fillRect(x, y, size, size)
      write(firstCharacter(name), y + size / 2, size * 0.42, ink, x + size / 2)
    }
    pen.restore()
  }
  const write = (words: string, y: number, size: number, ink: string, x = WIDTH / 2) => {
    pen.fillStyle = ink
    pen.font = `${size}px ${getComputedStyle(document.body).fontFamily}`
    pen.fillText(words, x, y, WIDTH - 40)
  }

  drawPortrait((WIDTH - 60) / 2, 24, 60)
  write(name, 106, 18, '#14171c')
  if (note) write(note, 130, 14, '#4a5160')

  const { path, size, middle } = qrPath(text)
  const [left, top, point] = [(WIDTH - CODE) / 2, 148, CODE / size]
  pen.save()
  pen.translate(left, top)
  pen.scale(point, point)
  pen.fillStyle = colour
  pen.fill(new Path2D(path))
  pen.restore()
  drawPortrait(left + (CODE - middle * point) / 2, top + (CODE - middle * point) / 2, middle * point)
  write(tip, 408, 12, '#4a5160')

  return new Promise((done, fail) =>
    canvas.toBlob((blob) => (blob ? done(blob) : fail(new Error('no picture'))), 'image/png'),
  )
}

async function load(address: string) {
  const picture = Object.assign(new Image(), { crossOrigin: 'anonymous', src: address })
  await picture.decode()
  return picture
}

/** The middle of a picture that isn't square. */
function square({ naturalWidth: width, naturalHeight: height }: HTMLImageElement) {
  const side = Math.min(width, height)
  return [(width - side) / 2, (height - side) / 2, side, side] as const
}
