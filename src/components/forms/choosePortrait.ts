import { appServerApi } from '@/api'
import { shrinkPicture } from '@/host'
import { chooseMedia } from '../chooseMedia'
import { cropPicture } from './cropPicture'

/** A portrait stands in every row: of the longer side, in pixels, and of the file. */
const GREATEST = { side: 512, bytes: 100_000 }

/** A picture that the user takes or picks, cropped or whole, and where it is shown from; else nothing. */
export async function choosePortrait(
  title: string,
): Promise<{ picture: Blob | string; url: string } | undefined> {
  const [picked] = await chooseMedia({ title, ways: ['相册', '拍摄'] })
  if (!picked) return
  const cropped = await cropPicture(picked.url)
  if (cropped === null) return
  return cropped
    ? { picture: cropped, url: URL.createObjectURL(cropped) }
    : { picture: picked.path, url: picked.url }
}

/** Its address on the server. */
export const uploadPortrait = async (picture: Blob | string) =>
  appServerApi.uploadFile(await shrinkPicture(picture, GREATEST))
