/*
 * Turns a message into a favourite record and a record back into a message. `fromMessage` spreads
 * the content over `title`, `url` and `data` through `partsOf`, and `contentOf` reads them by the
 * same `favType`, so a change to one of these two needs the same change in the other. Text, media
 * and chat records have forms of their own; other types are stored as their whole encoded payload.
 * On the way back a message that the phone still holds goes before the record.
 */
import { Config } from '@/base/config'
import { logAt } from '@/base/log'
import { fromBase64, toBase64 } from '../base64'
import { type Long, toLong } from '../long'
import {
  CompositeMessageContent,
  FileMessageContent,
  ImageMessageContent,
  MediaMessageContent,
  type MessageContent,
  MessageContentType,
  TextMessageContent,
  UnknownMessageContent,
  VideoMessageContent,
  VoiceMessageContent,
} from '../messages'
import { Conversation } from '../model/Conversation'
import { ConversationType } from '../model/ConversationType'
import { Message } from '../model/Message'
import { cvk } from '.'

/** A message as the app server keeps it among the favourites. */
export class FavItem {
  id?: number | string
  messageUid?: Long
  favType = 0
  timestamp?: number
  conversation = new Conversation()
  /** the name of the group, person or channel that the message comes from */
  origin?: string
  sender = ''
  title?: string
  url?: string
  thumbUrl?: string
  /** JSON: the rest of an image, video, file or voice message, or a whole payload; base64 for a chat record */
  data?: string

  /**
   * Fills what the message itself can tell; `id`, `timestamp` and `thumbUrl` stay unset here.
   */
  static fromMessage(message: Message) {
    const { conversation, from, messageContent } = message
    return Object.assign(new FavItem(), {
      messageUid: toLong(message.messageUid),
      favType: messageContent.type,
      conversation,
      sender: from,
      origin: originOf(message),
      ...partsOf(messageContent),
    })
  }

  /** The message itself while the phone has it, else one made from the record. */
  toMessage(): Message {
    const held = this.messageUid && cvk.getMessageByUid(this.messageUid)
    if (held) return held
    const message = new Message(this.conversation, this.content())
    if (this.messageUid) message.messageUid = toLong(this.messageUid)
    return message
  }

  /**
   * A record that can't be read becomes unknown content instead of an error, so `toMessage` still
   * returns a message for it.
   */
  private content(): MessageContent {
    try {
      return contentOf(this)
    } catch (error) {
      logAt('error', __AT__, 'toMessage Error', this.favType, (error as Error).name)
      return new UnknownMessageContent()
    }
  }
}

/**
 * In a single chat this is the name of the sender, not of the chat partner, so one's own message
 * bears one's own name. Types without a case here, such as chatrooms, give undefined.
 */
function originOf({ conversation: { type, target }, from }: Message) {
  if (type === ConversationType.Group) return cvk.getGroupInfo(target).name
  if (type === ConversationType.Single) return cvk.getUserDisplayName(from)
  if (type === ConversationType.Channel) return cvk.getChannelInfo(target, false).name
}

function partsOf(content: MessageContent): Pick<FavItem, 'title' | 'url' | 'data'> {
  const url = content instanceof MediaMessageContent ? Config.urlRedirect(content.remotePath) : undefined
  switch (content.type) {
    case MessageContentType.Text:
      return { title: (content as TextMessageContent).content }
    case MessageContentType.Image: {
      const { thumbnail: thumb } = content as ImageMessageContent
      // An empty thumbnail leaves `data` empty too, which makes `contentOf` take the default one.
      return { url, data: thumb && JSON.stringify({ thumb }) }
    }
    case MessageContentType.Video: {
      const { duration, thumbnail: thumb } = content as VideoMessageContent
      return { url, data: JSON.stringify({ duration, thumb }) }
    }
    case MessageContentType.File: {
      const { name: title, size } = content as FileMessageContent
      return { title, url, data: JSON.stringify({ size }) }
    }
    case MessageContentType.Voice:
      return { url, data: JSON.stringify({ duration: (content as VoiceMessageContent).duration }) }
    case MessageContentType.Composite_Message:
      return { title: (content as CompositeMessageContent).title, data: recordOf(content) }
    default:
      // The whole payload, from which `contentOf` can rebuild the content without knowing its
      // type.
      return { data: JSON.stringify(content.encode()) }
  }
}

/** The list of a chat record, with the address of the whole one when there is a file of it. */
function recordOf(content: MessageContent) {
  const { binaryContent, remoteMediaUrl } = content.encode()
  if (!remoteMediaUrl) return binaryContent
  // as text: parsing would cost the uids their last digits
  const list = fromBase64(binaryContent!).slice(0, -1)
  // The slice above took off the closing brace, so `{"a":1}` becomes `{"a":1,"remote_url":"…"}`.
  // This needs a list that is an object with at least one field, as the comma would otherwise
  // follow the opening brace.
  return toBase64(`${list},"remote_url":${JSON.stringify(remoteMediaUrl)}}`)
}

function contentOf({ favType, title = '', url = '', data, sender }: FavItem): MessageContent {
  // Text and chat records go before the parsing below: a text has no `data`, and that of a record
  // is base64, not JSON.
  if (favType === MessageContentType.Text) return new TextMessageContent(title)
  if (favType === MessageContentType.Composite_Message) {
    const content = new CompositeMessageContent()
    content.title = title
    if (!data) return content
    // Parsed for the address alone. The list goes to `decode` as the untouched base64, so digits
    // that this parse costs the uids don't matter.
    const { remote_url: remoteMediaUrl } = JSON.parse(fromBase64(data))
    content.decode({ type: favType, content: title, binaryContent: data, remoteMediaUrl })
    return content
  }
  const rest = data && JSON.parse(data)
  // The default stands in when there is no `data` at all; a video stored without a thumbnail has
  // `data` and gets none. The part behind the comma of the data URL is the bare base64.
  const { thumb, duration, size } = rest || { thumb: Config.DEFAULT_THUMBNAIL_URL.split(',')[1] }
  switch (favType) {
    case MessageContentType.Image:
      return new ImageMessageContent('', url, thumb)
    case MessageContentType.Video:
      return new VideoMessageContent('', url, thumb, duration)
    case MessageContentType.File:
      return new FileMessageContent('', url, title, size)
    case MessageContentType.Voice:
      return new VoiceMessageContent('', url, duration)
    default:
      return rest ? Message.messageContentFromMessagePayload(rest, sender) : new UnknownMessageContent()
  }
}
