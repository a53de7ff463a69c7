import { logAt } from '@/base/log'
import { SPARE } from '@/base/platformStore'
import { session } from '@/base/session'
import { cacheManager, getStorageItem, setStorageItem } from '@/base/storage'
import { Conversation, ConversationInfo, Message, MessageContent, NotificationMessageContent } from '@/cvk'
import { inAMoment } from './inAMoment'
import type { KeptRow } from './keptRow'
import type { ListedConversation, ListedMessage } from './records'
import { conversationState } from './state'

const KEY = `conversation_picture${SPARE}` as const

/** Builds that kept no copy of the chats left the same under this name. */
const EARLIER = 'cached_conversation_list'

declare global {
  interface StorageItems {
    [KEY]: KeptRow[]
  }
}

/** Keeps a picture of the list: the next start shows it sooner than the phone has found all that it knows. */
export const saveSoon = inAMoment(() => {
  session.within(import('./keptRow')).then(
    ({ keptRow }) => {
      setStorageItem(KEY, conversationState.conversationInfoList.map(keptRow))
      cacheManager.removeItem(EARLIER)
    },
    (error) => logAt('warn', __AT__, 'no picture of the list', error),
  )
})
session.attach({ end: () => [KEY, EARLIER].forEach((key) => cacheManager.removeItem(key)) })

export function loadConversationCache(): ListedConversation[] {
  const list = getStorageItem(KEY) ?? cacheManager.getItem(EARLIER)
  return Array.isArray(list) ? list.filter((row) => row?.conversation?._target).map(revived) : []
}

function revived({ conversation: key, lastMessage, ...row }: KeptRow): ListedConversation {
  const conversation = new Conversation(key.type, key.target, key.line)
  return Object.assign(new ConversationInfo(), row, {
    conversation: Object.assign(conversation, { _target: key._target }),
    lastMessage: lastMessage && revivedMessage(conversation, lastMessage),
  }) as ListedConversation
}

/** What a message says was worked out when it was kept: names can't be looked up yet. */
function revivedMessage(
  conversation: Conversation,
  kept: NonNullable<KeptRow['lastMessage']>,
): ListedMessage {
  const { contentType, notice, digest, ...fields } = kept
  const content = new (notice ? NotificationMessageContent : MessageContent)(contentType)
  content.digest = () => digest
  return Object.assign(new Message(conversation, content), fields) as ListedMessage
}
