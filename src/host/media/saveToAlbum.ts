import { AppError } from '@/base/errors'
import { saveFile } from '../saveFile'

const endings: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/svg+xml': 'svg',
  'video/quicktime': 'mov',
}

/** Keeps a picture or a film for the user, beyond the app: in a browser that is a download. */
export async function saveToAlbum(url: string): Promise<void> {
  const answer = await fetch(url).catch(() => undefined)
  if (!answer?.ok) throw new AppError(0, '保存失败')
  const data = await answer.blob()
  const ending = endings[data.type] ?? data.type.split('/')[1]?.replace(/\W.*/, '') ?? 'jpg'
  saveFile(data, `tessaly-${Date.now()}.${ending}`)
}
