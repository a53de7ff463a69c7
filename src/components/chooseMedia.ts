import { capture, chooseAction, type PickedMedia, pickMedia } from '@/host'

interface Wish {
  kinds?: 'image' | 'video' | 'all'
  /** at most so many */
  count?: number
  title?: string
  /** what the user reads for the camera and the album, in their order */
  ways?: string[]
}

/** What the user takes with the camera or picks from the album; nothing when they think better of it. */
export async function chooseMedia({
  kinds = 'image',
  count = 1,
  title,
  ways = [kinds === 'image' ? '拍照' : '拍摄', '从相册选择'],
}: Wish = {}): Promise<PickedMedia[]> {
  const way = await chooseAction(ways, title)
  if (way < 0) return []
  if (ways[way]!.includes('相册')) return pickMedia({ count, kinds })
  const taken = await capture({ kinds })
  return taken ? [taken] : []
}
