import { logAt } from '@/base/log'
import { toast } from '../dialogs'
import { keepFile, pickFiles, rememberUrl } from '../files'
import { allowed } from './allowed'
import { fittingName } from './fittingName'
import { looksOf } from './looks'
import { prepareCopies, smallCopy } from './smallCopies'

export type Kinds = 'image' | 'video' | 'all'

export interface PickedMedia {
  /** what `uploadFile` takes */
  path: string
  /** what an `<img>` or a `<video>` shows, as long as the app runs */
  url: string
  name: string
  size: number
  /** "file" is what this phone can't show */
  type: 'image' | 'video' | 'file'
  width?: number
  height?: number
  /** in seconds */
  duration?: number
  poster?: string
}

const accepted = { image: 'image/*', video: 'video/*', all: 'image/*,video/*' }

interface Wish {
  count?: number
  kinds?: Kinds
}

/** Has the user choose from the album, in the order of choosing; nothing when they think better of it. */
export async function pickMedia({ count = 9, kinds = 'image' }: Wish = {}): Promise<PickedMedia[]> {
  if (!(await allowed('album', kinds))) return []
  prepareCopies()
  const files = await pickFiles({ accept: accepted[kinds], multiple: count > 1 })
  if (files.length > count) toast(`最多选择 ${count} 个，已选前 ${count} 个`)
  try {
    return await Promise.all(files.slice(0, count).map(picked))
  } catch (error) {
    logAt('error', __AT__, '选中的文件没有保存下来:', error)
    toast(kinds === 'video' ? '选择视频失败' : '选择图片失败')
    return []
  }
}

const LARGE = 500_000

/** Keeps a picture or film on the phone and tells what it is. */
export async function picked(file: File): Promise<PickedMedia> {
  const url = URL.createObjectURL(file)
  // Whoever picks a photo soon looks at it.
  if (file.type.startsWith('image/') && file.size > LARGE) void smallCopy(url, () => true)
  const name = fittingName(file)
  const [path, looks] = await Promise.all([keepFile(file, name), looksOf(file, url)])
  rememberUrl(path, url)
  return { path, url, name, size: file.size, ...looks }
}
