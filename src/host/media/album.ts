import { logAt } from '@/base/log'
import { toast } from '../dialogs'
import { keepFile, pickFiles, rememberUrl } from '../files'
import { allowed } from './allowed'
import { looksOf } from './looks'
import { smallCopy } from './smallCopies'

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

/** Keeps a picture or film on the phone and tells what it is. */
export async function picked(file: File): Promise<PickedMedia> {
  const url = URL.createObjectURL(file)
  const seen = looksOf(file, url)
  // Whoever picks a picture soon looks at it.
  void seen.then(({ type }) => void (type === 'image' && smallCopy(url, () => true)))
  const [path, looks] = await Promise.all([keepFile(file, file.name), seen])
  rememberUrl(path, url)
  return { path, url, name: file.name, size: file.size, ...looks }
}
