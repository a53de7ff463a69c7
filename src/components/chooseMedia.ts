import { capture, chooseAction, type PickedMedia, pickMedia } from '@/host'
import { albumPermission } from '@/host/media/allowed'
import { askPermission } from '@/services/askPermission'

/** What the user reads while the system asks for the right to use the camera or the album. */
export interface MediaReasons {
  camera: string
  album: string
}

interface Wish {
  kinds?: 'image' | 'video' | 'all'
  /** at most so many */
  count?: number
  title?: string
  /** what the user reads for the camera and the album, in their order */
  ways?: string[]
  why?: MediaReasons
}

/** What the user takes with the camera or picks from the album; nothing when they think better of it. */
export async function chooseMedia({
  kinds = 'image',
  count = 1,
  title,
  why,
  ways = [kinds === 'image' ? '拍照' : '拍摄', '从相册选择'],
}: Wish = {}): Promise<PickedMedia[]> {
  const way = await chooseAction(ways, title)
  if (way < 0) return []
  const isAlbum = ways[way]!.includes('相册')
  if (why && !(await (isAlbum ? askForAlbum(kinds, why.album) : askForCamera(why.camera)))) return []
  if (isAlbum) return pickMedia({ count, kinds })
  const taken = await capture({ kinds })
  return taken ? [taken] : []
}

const askForCamera = (why: string) =>
  askPermission('CAMERA', '相机权限使用说明', why, '相机权限未获得，此权限用于拍摄照片功能，请前往设置中打开')
const askForAlbum = (kinds: string, why: string) =>
  askPermission(
    albumPermission(kinds),
    '权限使用说明',
    why,
    '存储权限未获得，此权限用于选择照片功能，请前往设置中打开',
  )
