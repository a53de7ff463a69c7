import {
  type CompositeMessageContent,
  ForwardType,
  ImageMessageContent,
  isLongEqual,
  type Message,
  thumbnailUrl,
  VideoMessageContent,
} from '@/cvk'
import { type ViewedMedia, viewMedia } from '@/host'
import { mediaUrl, store } from '@/store'
import { $forward } from './pageHelpers'

/** Shows a picture or a film full screen; `all`: with the others of the open chat, to swipe through. */
export function previewMessage(message: Message, all = true) {
  const loaded = all ? store.state.conversation.currentConversationMessageList.filter(isVisual) : []
  return show(loaded.length ? loaded : [message], ({ messageId }) => messageId === message.messageId)
}

/** The same for one inside a chat record. */
export function previewCompositeMessage(composite: Message, uid: unknown) {
  const { messages } = composite.messageContent as CompositeMessageContent
  return show(messages.filter(isVisual), ({ messageUid }) => isLongEqual(messageUid, uid))
}

/** Whether the viewer can show it. */
export const isVisual = ({ messageContent }: Message) =>
  messageContent instanceof ImageMessageContent || messageContent instanceof VideoMessageContent

async function show(messages: Message[], isChosen: (message: Message) => boolean) {
  const forward = (index: number) =>
    $forward({ forwardType: ForwardType.NORMAL, messages: [messages[index]!] })
  const place = Math.max(messages.findIndex(isChosen), 0)
  await viewMedia(await Promise.all(messages.map(viewed)), place, [{ title: '发送给朋友', run: forward }])
}

async function viewed(message: Message): Promise<ViewedMedia> {
  const content = message.messageContent as ImageMessageContent | VideoMessageContent
  const shown = { url: await mediaUrl(message), poster: thumbnailUrl(content.thumbnail) }
  if (content instanceof VideoMessageContent) return { type: 'video', ...shown }
  return { type: 'image', ...shown, width: content.imageWidth, height: content.imageHeight }
}
