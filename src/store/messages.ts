import { session } from '@/base/session'
import { CompositeMessageContent, ConversationType, cvk, type Message } from '@/cvk'
import { followPeople, userById } from './people'
import type { ListedMessage, Person } from './records'

/** By group and user; messages of one sender share the record. */
const senders = new Map<string, Person>()

/** Looks names and portraits up anew: everybody's, or those of the users given. */
export function forgetSenders(userIds?: Set<string>) {
  for (const [key, { uid }] of senders) if (!userIds || userIds.has(uid)) senders.delete(key)
}
session.attach({ end: () => forgetSenders() })

export function senderOf({ conversation, from }: Message): Person {
  followPeople()
  const groupId = conversation.type === ConversationType.Group ? conversation.target : ''
  const key = `${groupId} ${from}`
  if (!senders.has(key)) senders.set(key, userById(from, groupId))
  return senders.get(key)!
}

/** Fills in what a message's views show; `before` is the timestamp of the message ahead of it. */
export function _patchMessage(message: Message, before = 0): ListedMessage {
  const { messageContent, timestamp } = message
  if (messageContent instanceof CompositeMessageContent) {
    for (const child of messageContent.messages) _patchMessage(child)
  }
  return Object.assign(message, {
    _from: senderOf(message),
    ...(before > 0 && timestamp - before > SILENCE && { _showTime: true }),
  }) as ListedMessage
}

/** Longer silences get a time line. */
export const SILENCE = 5 * 60 * 1000

export function getMessageByUid(uid: string) {
  const message = cvk.getMessageByUid(uid)
  return message && _patchMessage(message)
}
