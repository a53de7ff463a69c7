import { appServerApi } from '@/api'
import { AppError } from '@/base/errors'
import { logAt } from '@/base/log'
import { type PickedMedia, shrinkPicture } from '@/host'

/** A picture or film of a post: just picked, or on the server already. */
export type PostMedia = PickedMedia | { url: string; type: 'image' | 'video' }

/** Large enough for any phone's screen. */
const SIDE = 1920

const uploaded = new WeakMap<PostMedia, Promise<string>>()

/** The addresses of all of them, in their order, or a failure. A second try sends only what isn't there yet. */
export const uploadMedia = (media: PostMedia[]): Promise<string[]> =>
  Promise.all(media.map(upload)).catch((error) => {
    logAt('warn', __AT__, '上传失败:', error)
    throw new AppError(0, media.some(({ type }) => type === 'video') ? '视频上传失败' : '图片上传失败')
  })

function upload(one: PostMedia) {
  if (!('path' in one)) return one.url
  const known = uploaded.get(one)
  if (known) return known
  const sending = send(one)
  uploaded.set(one, sending)
  sending.catch(() => uploaded.delete(one))
  return sending
}

async function send({ path, type }: PickedMedia) {
  return appServerApi.uploadFile(type === 'image' ? await shrinkPicture(path, { side: SIDE }) : path)
}
