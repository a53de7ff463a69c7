import { capture, chooseAction, type PickedMedia, pickMedia } from '@/host'
import { albumPermission } from '@/host/media/allowed'
import { askPermission } from '@/services/askPermission'

type Kind = 'image' | 'video'
type Source = 'camera' | 'album'

/** What the user reads while the system asks for the right to use the camera or the album, and after a refusal. */
interface Reasons extends Partial<Record<Source, string>> {
  refused?: Partial<Record<Source, string>>
}

export interface MediaReasons extends Reasons {
  /** for a film */
  film?: Reasons
}

const titles = { camera: '相机权限使用说明', album: '权限使用说明' }
const refusals = {
  image: {
    camera: '相机权限未获得，此权限用于拍摄照片功能，请前往设置中打开',
    album: '存储权限未获得，此权限用于选择照片功能，请前往设置中打开',
  },
  video: {
    camera: '相机权限未获得，此权限用于拍摄视频功能，请前往设置中打开',
    album: '存储权限未获得，此权限用于选择视频功能，请前往设置中打开',
  },
}

/** Says what the camera or the album is for, and has the system ask for it. */
export const mayUse = (source: Source, kind: Kind, why: string, refused = refusals[kind][source]) =>
  askPermission(source === 'camera' ? 'CAMERA' : albumPermission(kind), titles[source], why, refused)

interface Wish {
  kinds?: Kind | 'all'
  /** at most so many pictures; films come singly */
  count?: number
  /** how long a film may be, in seconds: the camera ends there */
  longest?: number
  title?: string
  /** what the user reads for the camera and the album, in their order */
  ways?: string[]
  why?: MediaReasons
}

const usualWays = {
  image: ['拍照', '从相册选择'],
  video: ['拍摄', '从相册选择'],
  all: ['拍摄', '从相册选择图片', '从相册选择视频'],
}
const kindsOfAll = ['image', 'video'] as const

/** What the user takes with the camera or picks from the album; nothing when they think better of it. */
export async function chooseMedia({
  kinds = 'image',
  count = 1,
  longest,
  title,
  why,
  ways = usualWays[kinds],
}: Wish = {}): Promise<PickedMedia[]> {
  const way = await chooseAction(ways, title)
  if (way < 0) return []
  const source = ways[way]!.includes('相册') ? 'album' : 'camera'
  const either = () => (source === 'album' ? way - 1 : chooseAction(['拍照', '拍视频']))
  const kind = kinds === 'all' ? kindsOfAll[await either()] : kinds
  if (!kind) return []
  const words = (kind === 'video' && why?.film) || why
  const reason = words?.[source]
  if (reason && !(await mayUse(source, kind, reason, words.refused?.[source]))) return []
  if (source === 'album') return pickMedia({ count: kind === 'video' ? 1 : count, kinds: kind })
  const taken = await capture({ kinds: kind, longest })
  return taken ? [taken] : []
}
