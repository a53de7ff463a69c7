import { fileBlob } from '../files'
import { lookAtFile } from './looks'
import { shrinkPicture } from './pictures'

/** As base64 it is a third longer, and has 4 kB at most. */
const BYTES = 3000
const SIDE = 160

/**
 * A small JPEG, as base64, of a picture or a film on this phone or of a picture's address; empty for what the phone
 * can't show.
 */
export async function thumbnailOf(source: string): Promise<string> {
  try {
    const isFilm = source.startsWith('file:') && (await fileBlob(source)).type.startsWith('video/')
    const picture = isFilm ? (await lookAtFile(source)).poster! : source
    return base64(await shrinkPicture(picture, { side: SIDE, bytes: BYTES }))
  } catch {
    return ''
  }
}

async function base64(data: Blob) {
  const bytes = new Uint8Array(await data.arrayBuffer())
  return btoa(String.fromCharCode(...bytes))
}
