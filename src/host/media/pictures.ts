import { AppError } from '@/base/errors'
import { MOST_PIXELS, pictureSize } from '@/base/pictureSize'
import { fileBlob } from '../files'

interface Bounds {
  /** of the longer side, in pixels */
  side: number
  /** of the whole picture */
  bytes?: number
}

/** A picture's data, from the path of a file on the phone or from an address. */
async function pictureData(picture: Blob | string): Promise<Blob> {
  if (typeof picture !== 'string') return picture
  return picture.startsWith('file:') ? fileBlob(picture) : (await fetch(picture)).blob()
}

/** Cameras write into a picture where it was taken, and with what. */
const tellsOfItself = async (data: Blob) =>
  /Exif\0\0|eXIf|EXIF|ns\.adobe\.com\/xap/.test(new TextDecoder('latin1').decode(await data.arrayBuffer()))

/** The server takes AVIF and HEIC for photos, which stand in chats alone, whatever they are called. */
const isModern = async (data: Blob) => (await data.slice(4, 8).text()) === 'ftyp'

/** Of a picture that ends too soon this is what there is of it, as pages show it too. */
async function opened(data: Blob): Promise<ImageBitmap> {
  try {
    return await createImageBitmap(data)
  } catch {
    const picture = new Image()
    picture.src = URL.createObjectURL(data)
    try {
      await picture.decode()
      const canvas = new OffscreenCanvas(picture.naturalWidth, picture.naturalHeight)
      canvas.getContext('2d')!.drawImage(picture, 0, 0)
      return canvas.transferToImageBitmap()
    } finally {
      URL.revokeObjectURL(picture.src)
    }
  }
}

let lastTurn: Promise<unknown> = Promise.resolve()

/** Drawn, nine photos of a good camera take more than a phone can hold: one waits for the other. */
function inTurn<T>(draw: () => Promise<T>): Promise<T> {
  const turn = lastTurn.then(draw)
  lastTurn = turn.catch(() => {})
  return turn
}

/** Makes a JPEG within the bounds. A picture that keeps them stays as it is, unless it tells more than it shows. */
export async function shrinkPicture(picture: Blob | string, bounds: Bounds): Promise<Blob> {
  const data = await pictureData(picture)
  return inTurn(() => shrink(data, bounds))
}

async function shrink(data: Blob, { side, bytes = Infinity }: Bounds) {
  const drawn = await opened(data).catch(() => {
    throw new AppError(0, '这张图片打不开')
  })
  try {
    const isSmall = Math.max(drawn.width, drawn.height) <= side && data.size <= bytes
    if (isSmall && !(await isModern(data)) && !(await tellsOfItself(data))) return data
    return await smallEnough(drawn, side, bytes)
  } finally {
    drawn.close()
  }
}

/** Before a picture's size stands little else. */
const HEAD = 4096

/** HEIC, which iPhones write, and only Apple's browsers show. */
const isApples = (head: string) => head.startsWith('ftyphe', 4)

/**
 * What a chat sends of a file: a picture that is too large for the server, or that most others couldn't open, as a photo
 * of the same size, all else as it is.
 */
export async function sendable(file: Blob): Promise<Blob> {
  const head = String.fromCharCode(...new Uint8Array(await file.slice(0, HEAD).arrayBuffer()))
  const [width, height] = pictureSize(head) ?? [0, 0]
  const isTooLarge = !head.startsWith('\xff\xd8') && width * height > MOST_PIXELS
  return isTooLarge || isApples(head) ? inTurn(() => drawnAnew(file)) : file
}

async function drawnAnew(file: Blob) {
  const drawn = await opened(file)
  try {
    return await smallEnough(drawn, Math.max(drawn.width, drawn.height), Infinity)
  } finally {
    drawn.close()
  }
}

/** First the quality gives way, then the size. */
export async function smallEnough(drawn: ImageBitmap | HTMLVideoElement, side: number, bytes: number) {
  for (; side > 9; side = Math.round(side * 0.75)) {
    const canvas = drawWithin(drawn, side)
    for (const quality of [0.82, 0.6, 0.4]) {
      const made = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', quality))
      // Browsers draw nothing that is too large for them.
      if (!made) break
      if (made.size <= bytes || side < 16) return made
    }
  }
  throw new AppError(0, '图片处理失败')
}

function drawWithin(drawn: ImageBitmap | HTMLVideoElement, side: number) {
  const [width, height] =
    drawn instanceof HTMLVideoElement ? [drawn.videoWidth, drawn.videoHeight] : [drawn.width, drawn.height]
  const scale = Math.min(1, side / Math.max(width, height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(width * scale))
  canvas.height = Math.max(1, Math.round(height * scale))
  const pen = canvas.getContext('2d')!
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.imageSmoothingQuality = 'high'
  pen.drawImage(drawn, 0, 0, canvas.width, canvas.height)
  return canvas
}
