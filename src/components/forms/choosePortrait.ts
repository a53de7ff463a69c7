import { appServerApi } from '@/api'
import { shrinkPicture } from '@/host'
import { chooseMedia } from '../chooseMedia'
import { cropPicture } from './cropPicture'

/** A portrait stands in every row: of the longer side, in pixels, and of the file. */
const GREATEST = { side: 512, bytes: 100_000 }

const why = {
  camera: '用于拍摄,录制视频,视频通话,扫一扫及修改个人头像等场景',
  album: '需要您开启存储权限,以便为您提供发布或保存您选择的照片.视频等内容',
  refused: {
    camera: '相机权限未获得，此权限为了给您提供修改头像功能，请前往设置中打开',
    album: '存储权限未获得，此权限为了给您提供修改头像功能，请前往设置中打开',
  },
}

/** A picture that the user takes or picks, cropped or whole, and where it is shown from; else nothing. */
export async function choosePortrait(
  title: string,
): Promise<{ picture: Blob | string; url: string } | undefined> {
  const [picked] = await chooseMedia({ title, ways: ['相册', '拍摄'], why })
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
