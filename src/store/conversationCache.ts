import { computed, type ComputedRef } from 'vue'
import { session } from '@/base/session'
import { getStorageItem, removeStorageItem, setStorageItem } from '@/base/storage'
import { Conversation, ConversationInfo, Message, MessageContent, NotificationMessageContent } from '@/cvk'
import { inAMoment } from './inAMoment'
import type { ListedConversation, ListedMessage } from './records'
import { conversationState } from './state'

const KEY = 'cached_conversation_list'
const ONE_LINE = 100

declare global {
  interface StorageItems {
    [KEY]: KeptRow[]
  }
}

/** Keeps a picture of the list: the next start shows it sooner than the phone has found all that it knows. */
export const saveSoon = inAMoment(() => saveConversationCache(conversationState.conversationInfoList))
session.attach({ end: () => removeStorageItem(KEY) })

function saveConversationCache(list: ListedConversation[]) {
  setStorageItem(KEY, list.map(kept))
}

export function loadConversationCache(): ListedConversation[] {
  const list = getStorageItem(KEY)
  return Array.isArray(list) ? list.filter((row) => row?.conversation?._target).map(revived) : []
}

/** Rows are replaced when they change, so each is worked out once, and again when it names somebody otherwise. */
const worked = new WeakMap<ListedConversation, ComputedRef<KeptRow>>()

type KeptRow = ReturnType<typeof work>

function kept(info: ListedConversation) {
  if (!worked.has(info))
    worked.set(
      info,
      computed(() => work(info)),
    )
  return worked.get(info)!.value
}

const targetFields =
  'uid target channelId name displayName friendAlias portrait remark memberCount _displayName _isFav'

function work({ conversation, lastMessage, ...info }: ListedConversation) {
  const { type, target, line, _target } = conversation
  const { timestamp, draft, unreadCount, top, isSilent, _unread } = info
  return {
    conversation: { type, target, line, _target: pick(_target, targetFields) },
    lastMessage: lastMessage && {
      ...pick(lastMessage, 'messageId from direction status timestamp'),
      _from: pick(lastMessage._from, 'uid _displayName'),
      contentType: lastMessage.messageContent.type,
      notice: lastMessage.messageContent instanceof NotificationMessageContent,
      digest: lastMessage.messageContent.digest(lastMessage).slice(0, ONE_LINE),
    },
    timestamp,
    draft,
    unreadCount,
    top,
    isSilent,
    _unread,
  }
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

function pick(record: object, fields: string): Record<string, any> {
  const picked: Record<string, any> = {}
  for (const field of fields.split(' '))
    if (field in record) picked[field] = record[field as keyof typeof record]
  return picked
}
