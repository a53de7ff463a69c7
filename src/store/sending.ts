import { logAt } from '@/base/log'
import {
  type Conversation,
  cvk,
  FileMessageContent,
  ImageMessageContent,
  LocationMessageContent,
  type MediaMessageContent,
  Message,
  UserCardMessageContent,
  VideoMessageContent,
  VoiceMessageContent,
} from '@/cvk'
import { choosePlace, lookAtFile, type PickedMedia, thumbnailOf, toast } from '@/host'
import { chatHelper } from './formatting'
import { rememberFile } from './ownFiles'
import { conversationState as state } from './state'

/** The server takes no larger ones. */
const MEGABYTES = 200

/** What is to be sent: from the album or the camera, or from among the phone's files. */
type Picked = Pick<PickedMedia, 'path' | 'name' | 'size'> & Partial<PickedMedia>

/** Sends a content with a file, and tells how far it has got. */
async function sendMedia(conversation: Conversation, content: MediaMessageContent) {
  const { localPath } = content
  let id = 0
  const end = () => {
    state.sendingMessages = state.sendingMessages.filter(({ messageId }) => messageId !== id)
  }
  await cvk.sendMessage(
    new Message(conversation, content),
    (messageId) => {
      id = messageId
      if (localPath) rememberFile(id, localPath)
    },
    (progress, total) => {
      end()
      state.sendingMessages = [...state.sendingMessages, { messageId: id, progress, total }]
    },
    end,
    end,
  )
}

/** A picture or a film, when the phone can show it, else a file. */
async function contentOf(file: Picked): Promise<MediaMessageContent> {
  const { type, width, height, poster, duration } = file.type ? file : await lookAtFile(file.path)
  if (type === 'image') {
    return Object.assign(new ImageMessageContent(file), { imageWidth: width, imageHeight: height })
  }
  if (type === 'video') {
    return new VideoMessageContent(file, '', poster && (await thumbnailOf(poster)), duration)
  }
  return new FileMessageContent(file)
}

/** For what lies on the web already. */
function remoteContentOf(url: string) {
  const kind = chatHelper.getMediaType(url.split('.').at(-1))
  if (kind === 'pic') return new ImageMessageContent(url)
  return kind === 'video' ? new VideoMessageContent(url) : new FileMessageContent(url)
}

export const sending = {
  /** Sends a picked file, or a web address; true when the file is too big. */
  async sendFile(conversation: Conversation, file: Picked | string) {
    if (typeof file !== 'string' && file.size > MEGABYTES * 1024 * 1024) {
      toast(`“${file.name}”太大，最多 ${MEGABYTES} MB`)
      return true
    }
    await sendMedia(conversation, typeof file === 'string' ? remoteContentOf(file) : await contentOf(file))
    return false
  },

  /** `duration` in whole seconds */
  sendVoice: (conversation: Conversation, path: string, duration: number) =>
    sendMedia(conversation, new VoiceMessageContent(path, '', duration)),

  sendCardMessage(conversation: Conversation, userId: string) {
    const { displayName, portrait } = cvk.getUserInfo(userId)
    const card = new UserCardMessageContent(0, userId, displayName, portrait, cvk.getUserId())
    return cvk.sendConversationMessage(conversation, card)
  },

  async sendLocationMessage(conversation: Conversation) {
    const place = await choosePlace()
    if (!place) return logAt('log', __AT__, '没有选择位置')
    const { name, address, latitude, longitude } = place
    const title = [name, address].filter(Boolean).join('，')
    const content = new LocationMessageContent(title, latitude.toFixed(6), longitude.toFixed(6), '')
    await cvk.sendConversationMessage(conversation, content)
  },
}
