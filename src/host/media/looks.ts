import { fileBlob, fileUrl } from '../files'
import { smallEnough } from './pictures'

/** What the phone finds out about a picture or a film by opening it. */
interface Looks {
  type: 'image' | 'video' | 'file'
  width?: number
  height?: number
  /** in seconds */
  duration?: number
  poster?: string
}

/** What this phone can't decode counts as a file, whatever it calls itself; so does a drawing, which can hold more. */
export async function looksOf(file: File, url: string): Promise<Looks> {
  try {
    if (file.type.startsWith('video/')) return await filmLooks(url)
    if (/^image\/(?!svg)/.test(file.type)) return await pictureLooks(url)
  } catch {
    // a file like any other
  }
  return { type: 'file' }
}

/** The same for a file that is kept on the phone. */
export const lookAtFile = async (path: string) => looksOf(await fileBlob(path), await fileUrl(path))

async function pictureLooks(url: string): Promise<Looks> {
  const picture = new Image()
  await new Promise((done, fail) => {
    picture.onload = done
    picture.onerror = fail
    picture.src = url
  })
  return { type: 'image', width: picture.naturalWidth, height: picture.naturalHeight }
}

const POSTER_SIDE = 720
/** Some films never say that they are broken. A slow phone needs a while for each step. */
const PATIENCE = 30_000

async function filmLooks(url: string): Promise<Looks> {
  const film = Object.assign(document.createElement('video'), { muted: true, preload: 'auto', src: url })
  const heard = (event: string) =>
    new Promise((done, fail) => {
      film.addEventListener(event, done, { once: true })
      film.addEventListener('error', fail, { once: true })
      AbortSignal.timeout(PATIENCE).addEventListener('abort', fail, { once: true })
    })
  try {
    await heard('loadeddata')
    // Films that were recorded in a browser tell their length only at their end.
    if (film.duration === Infinity) {
      const known = heard('durationchange')
      film.currentTime = 1e9
      await known
    }
    if (!film.videoWidth) return { type: 'file' }
    const sought = heard('seeked')
    film.currentTime = Math.min(0.1, film.duration / 2)
    await sought
    const poster = URL.createObjectURL(await smallEnough(film, POSTER_SIDE, Infinity))
    return {
      type: 'video',
      width: film.videoWidth,
      height: film.videoHeight,
      duration: film.duration,
      poster,
    }
  } finally {
    film.removeAttribute('src')
    film.load()
  }
}
