import { computed, type ComputedRef } from 'vue'
import { NotificationMessageContent } from '@/cvk'
import type { ListedConversation } from './records'

const ONE_LINE = 100

/** Rows are replaced when they change, so each is worked out once, and again when it names somebody otherwise. */
const worked = new WeakMap<ListedConversation, ComputedRef<KeptRow>>()

export type KeptRow = ReturnType<typeof work>

export function keptRow(info: ListedConversation) {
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

function pick(record: object, fields: string): Record<string, any> {
  const picked: Record<string, any> = {}
  for (const field of fields.split(' '))
    if (field in record) picked[field] = record[field as keyof typeof record]
  return picked
}
