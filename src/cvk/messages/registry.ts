import { logAt } from '@/base/log'
import { PersistFlag } from '@/native/im/protocol'
import { UnknownMessageContent, UnsupportMessageContent } from './fallbacks'
import type { MessageContent } from './MessageContent'

export type AnyContentClass = new () => MessageContent

interface ContentRow {
  name: string
  flag: PersistFlag
  type: number
  /** Without one, messages of this kind show as unsupported. */
  contentClazz?: AnyContentClass
}

/** In order: for a code that was registered twice, the first class stands. */
const MessageContents: ContentRow[] = []

/** Which class reads, and which flag governs, the messages of a code. */
export const messageConfig = {
  MessageContents,

  getMessageContentClazz(type: number): AnyContentClass {
    const row = MessageContents.find((row) => row.type === type)
    if (row) return row.contentClazz ?? UnsupportMessageContent
    logAt('error', __AT__, `message type ${type} is unknown`)
    return UnknownMessageContent
  },

  getMessageContentFlag(type: number) {
    return MessageContents.findLast((row) => row.type === type)?.flag ?? PersistFlag.No_Persist
  },

  getMessageContentPersitFlag(type: number): PersistFlag | -1 {
    return MessageContents.find((row) => row.type === type)?.flag ?? -1
  },

  getMessageContentType(content: unknown) {
    return MessageContents.find((row) => row.contentClazz && content instanceof row.contentClazz)?.type ?? 0
  },

  registerMessageContent(name: string, flag: PersistFlag, type: number, contentClazz?: AnyContentClass) {
    MessageContents.push({ name, flag, type, contentClazz })
  },
}
