import { isolated } from '@/base/isolated'
import type { ReceivedPayload } from '../model/MessagePayload'
import { contentKey, key, maybeContentKey, whole, withFields } from './fields'
import { MessageContentType } from './contentTypes'
import { address, decimal, isSmallPicture, number, optional, picture, text } from './kinds'
import { MessageContent } from './MessageContent'

export enum MessageContentMediaType {
  General = 0,
  Image = 1,
  Voice = 2,
  Video = 3,
  File = 4,
  Portrait = 5,
  Favorite = 6,
  Sticker = 7,
  Moments = 8,
}

/** A file that the user picked: where it lies on the phone, and what it is called. */
interface PickedFile {
  path?: string
  name: string
  size: number
}

/** What a media content is made from: a picked file, a path on the phone or a web address. */
type Source = PickedFile | string

const MediaFields = withFields(MessageContent, {
  localPath: whole('localMediaPath', text),
  remotePath: whole('remoteMediaUrl', address),
  mediaType: whole('mediaType', number),
})

/** Stands for a file: the IM client uploads what lies at `localPath` and fills in `remotePath`. */
export class MediaMessageContent extends MediaFields {
  /** never part of the payload */
  file?: PickedFile

  constructor(type = 0, mediaType = MessageContentMediaType.General, source: Source = '', remotePath = '') {
    super(type)
    this.mediaType = mediaType
    if (typeof source !== 'string') {
      const { path, name } = source
      this.file = source
      if (path) this.localPath = path.includes(name) ? path : path + name
    } else if (source.startsWith('http')) {
      this.remotePath = source
    } else {
      this.localPath = source
      this.remotePath = remotePath
    }
  }

  /** Some peers leave out the media kind, which follows from the content's own. */
  override decode(payload: ReceivedPayload) {
    const { mediaType } = this
    super.decode(payload)
    this.mediaType ||= mediaType
  }
}

const { Image, Voice, Video, File, Sticker } = MessageContentMediaType

/** base64 of a small picture */
const thumbnail = whole('binaryContent', optional(text))
export const thumbnailUrl = (base64 = '') =>
  isSmallPicture(base64) ? `data:image/jpeg;base64,${base64}` : ''

export class ImageMessageContent extends withFields(MediaMessageContent, {
  thumbnail,
  imageWidth: maybeContentKey('w', optional(number)),
  imageHeight: maybeContentKey('h', optional(number)),
}) {
  constructor(source?: Source, remotePath?: string, thumbnail?: string) {
    super(MessageContentType.Image, Image, source, remotePath)
    this.thumbnail = thumbnail
  }

  override digest() {
    return '[图片]'
  }

  override picture() {
    return thumbnailUrl(this.thumbnail) || picture.read(this.remotePath)
  }

  override encode() {
    const payload = super.encode()
    if (!this.imageWidth) delete payload.content
    return payload
  }
}

/** Marks that turn the direction would show a program "\u202egpj.exe" as "exe.jpg". */
const fileName: typeof text = { ...text, read: (raw) => text.read(raw).replace(/\p{Bidi_Control}/gu, '') }

export class FileMessageContent extends withFields(MediaMessageContent, {
  name: whole('searchableContent', fileName),
  size: whole('content', decimal),
}) {
  constructor(source?: Source, remotePath?: string, name?: string, size?: number) {
    super(MessageContentType.File, File, source, remotePath)
    const path = this.remotePath || this.localPath
    this.name = this.file?.name ?? (name || path.slice(path.lastIndexOf('/') + 1))
    this.size = this.file?.size ?? size ?? 0
  }

  override digest() {
    return `[文件]${isolated(this.name)}`
  }

  override decode(payload: ReceivedPayload) {
    super.decode(payload)
    this.size ||= 0
  }
}

export class VideoMessageContent extends withFields(MediaMessageContent, { thumbnail }) {
  constructor(
    source?: Source,
    remotePath?: string,
    thumbnail?: string,
    /** in seconds */
    public duration = 0,
  ) {
    super(MessageContentType.Video, Video, source, remotePath)
    this.thumbnail = thumbnail
  }

  override digest() {
    return '[视频]'
  }

  override picture() {
    return thumbnailUrl(this.thumbnail)
  }

  override encode() {
    const payload = super.encode()
    // peers read one or the other
    payload.content = JSON.stringify({ d: this.duration, duration: this.duration })
    return payload
  }

  override decode(payload: ReceivedPayload) {
    super.decode(payload)
    if (!payload.content) return
    const { d, duration } = JSON.parse(payload.content)
    this.duration = number.read(d ?? duration)
  }
}

export class StickerMessageContent extends withFields(MediaMessageContent, {
  width: key('x', optional(number)),
  height: key('y', optional(number)),
}) {
  constructor(source?: Source, remotePath?: string, width?: number, height?: number) {
    super(MessageContentType.Sticker, Sticker, source, remotePath)
    this.width = width
    this.height = height
  }

  override digest() {
    return '[表情]'
  }

  override picture() {
    return this.remotePath
  }

  override encode() {
    const payload = super.encode()
    payload.mediaType = File
    return payload
  }

  override decode(payload: ReceivedPayload) {
    super.decode(payload)
    this.remotePath = picture.read(this.remotePath)
  }
}

export class VoiceMessageContent extends withFields(MediaMessageContent, {
  /** in whole seconds */
  duration: contentKey('duration', number),
}) {
  constructor(source?: Source, remotePath?: string, duration = 0) {
    super(MessageContentType.Voice, Voice, source, remotePath)
    this.duration = duration
  }

  override digest() {
    return '[语音]'
  }
}
