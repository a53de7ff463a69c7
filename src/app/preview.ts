import { ForwardType, ImageMessageContent, type Message } from '@/cvk'
import { type ViewedMedia, viewMedia } from '@/host'
import { mediaUrl, type PreviewItem, store } from '@/store'
import { $forward } from './pageHelpers'

/** Shows a picture or a film full screen; `all`: with the others of the open chat, to swipe through. */
export function previewMessage(message: Message, all = true) {
  store.previewMessage(message, all)
  return showPreview()
}

/** The same for one inside a chat record. */
export function previewCompositeMessage(composite: Message, uid: unknown) {
  store.previewCompositeMessage(composite, uid)
  return showPreview()
}

async function showPreview() {
  const { previewMediaItems: items, previewMediaIndex } = store.state.conversation
  await viewMedia(await Promise.all(items.map(viewed)), previewMediaIndex ?? 0, [
    {
      title: '发送给朋友',
      run: (index) => $forward({ forwardType: ForwardType.NORMAL, messages: [items[index]!.message] }),
    },
  ])
}

async function viewed({ thumb, message }: PreviewItem): Promise<ViewedMedia> {
  const { messageContent } = message
  const url = await mediaUrl(message)
  if (!(messageContent instanceof ImageMessageContent)) return { type: 'video', url, poster: thumb }
  const { imageWidth: width, imageHeight: height } = messageContent
  return { type: 'image', url, poster: thumb, width, height }
}
