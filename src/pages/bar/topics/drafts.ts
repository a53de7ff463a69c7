import { barsApi } from '@/api/bars'
import { type PostMedia, uploadMedia } from '@/components/posts/uploadMedia'
import { appEvents } from '@/host'

/** A topic that somebody writes: on the bar's home, or in the editor, which can take it over. */
export const emptyDraft = () => ({
  title: '',
  content: '',
  media: [] as PostMedia[],
  /** the section; "" for none */
  moduleId: '',
})

export type Draft = ReturnType<typeof emptyDraft>

export const hasWords = ({ title, content, media }: Draft) =>
  !!(title.trim() || content.trim() || media.length)

/** Asked before it would be lost. */
export const unpublished = {
  title: '帖子还没有发布',
  content: '现在返回，写好的内容就没有了。',
  confirmText: '放弃',
}

/** Why a topic needs the camera and the album. */
export const mediaReasons = {
  camera: '用于拍摄照片发布到帖子，与好友分享您的生活瞬间。我们不会将相机用于其他用途。',
  album: '需要您开启存储权限,以便为您提供发布或保存您选择的照片.视频等内容',
  refused: { album: '存储权限未获得，此权限用于从相册选择照片发布到帖子，请前往设置中打开' },
  film: {
    camera: '用于拍摄视频发布到帖子，与好友分享您的生活瞬间。我们不会将相机用于其他用途。',
    album: '需要您开启存储权限,以便为您提供发布或保存您选择的视频等内容',
  },
}

/** Fails with the draft as it was; a second try sends only what isn't there yet, and never twice. */
export async function publishDraft({ title, content, media, moduleId }: Draft, bbsId: string) {
  const url = await uploadMedia(media)
  const words = content.trim() || (media.length ? '分享图片/视频' : '')
  await barsApi.publishPost({ title: title.trim(), content: words, moduleId, bbsId, url })
  appEvents.emit('barPostPublished', bbsId)
}
