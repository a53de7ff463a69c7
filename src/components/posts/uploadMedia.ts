import { reactive } from 'vue'
import { appServerApi } from '@/api'
import { AppError } from '@/base/errors'
import { logAt } from '@/base/log'
import { MOST_PIXELS } from '@/base/pictureSize'
import { session } from '@/base/session'
import { fileBlob, type PickedMedia, shrinkPicture } from '@/host'

/** A picture or film of a post: just picked, or on the server already. */
export type PostMedia = PickedMedia | { url: string; type: 'image' | 'video' }

/** Large enough for any phone's screen. */
const SIDE = 1920
/** What is much longer than wide, as the picture of a whole chat, is read in this width. */
const WIDTH = 1080

/** How long the longer side of a picture may be. The server counts pixels. */
function longestSide({ width = 0, height = 0 }: PickedMedia) {
  const shape = height / width || 1
  return Math.max(SIDE, Math.floor(Math.min(WIDTH * shape, Math.sqrt(0.99 * MOST_PIXELS * shape))))
}

interface Upload {
  state: 'sending' | 'failed' | 'done'
  percent: number
  address: Promise<string>
  end: AbortController
}

const uploads = reactive(new WeakMap<PostMedia, Upload>())

/** How far it is on its way to the server; nothing when it hasn't set out. */
export const uploadOf = (media: PostMedia): Readonly<Upload> | undefined => uploads.get(media)

/** The addresses of all of them, in their order, or a failure. A second try sends only what isn't there yet. */
export const uploadMedia = (media: PostMedia[]): Promise<string[]> =>
  session.within(
    Promise.all(media.map(upload)).catch((error) => {
      logAt('warn', __AT__, '上传失败:', error)
      throw new AppError(0, media.some(({ type }) => type === 'video') ? '视频上传失败' : '图片上传失败')
    }),
  )

/** For what won't be posted after all. */
export const stopUpload = (media: PostMedia) => uploads.get(media)?.end.abort()

function upload(one: PostMedia) {
  if (!('path' in one)) return one.url
  const known = uploads.get(one)
  if (known && known.state !== 'failed') return known.address
  const end = new AbortController()
  const address = send(one, { signal: end.signal, onProgress: (percent) => (upload.percent = percent) })
  const upload: Upload = reactive({ state: 'sending', percent: 0, address, end })
  uploads.set(one, upload)
  address.then(
    () => (upload.state = 'done'),
    () => (upload.state = 'failed'),
  )
  return address
}

type Sending = Parameters<typeof appServerApi.uploadFile>[1]

async function send(media: PickedMedia, sending: Sending) {
  const { path, type, poster } = media
  if (type === 'image') {
    const side = longestSide(media)
    return appServerApi.uploadFile(named(await shrinkPicture(path, { side }), media, side), sending)
  }
  return appServerApi.uploadFile(named(await fileBlob(path), media), {
    ...sending,
    poster: poster ? await (await fetch(poster)).blob() : undefined,
  })
}

/** Under a name that ends in its size, which the server keeps: pages then know its place before it loads. */
function named(data: Blob, { name, type, width = 0, height = 0 }: PickedMedia, side = Infinity) {
  const scale = Math.min(1, side / Math.max(width, height, 1))
  const size = width && height ? `-${Math.round(width * scale)}x${Math.round(height * scale)}` : ''
  const ending = data.type === 'image/jpeg' ? 'jpg' : name.split('.').at(-1)
  return new File([data], `${type}${size}.${ending}`, { type: data.type })
}
