import { fileBlob, fileUrl } from '../files'
import { looksOf } from './looks'
import { shrinkPicture } from './pictures'

/** As base64 it is a third longer, and has 4 kB at most. */
const BYTES = 3000
const SIDE = 160

/** A small JPEG of a picture or a film on this phone, as base64; empty for what the phone can't show. */
export async function thumbnailOf(path: string): Promise<string> {
  try {
    const file = await fileBlob(path)
    const { poster } = file.type.startsWith('video/') ? await looksOf(file, await fileUrl(path)) : {}
    return base64(await shrinkPicture(poster ?? file, { side: SIDE, bytes: BYTES }))
  } catch {
    return ''
  }
}

async function base64(data: Blob) {
  const bytes = new Uint8Array(await data.arrayBuffer())
  return btoa(String.fromCharCode(...bytes))
}
