import { recordIn } from '../../src/base/recordIn'
import { contentHandling, MessageContentType } from '../../src/cvk/messages/contentTypes'
import type { Payload } from '../../src/native/im/protocol'

/**
 * What a group notice tells besides its group: the acting user, a text or flag, a member, several members, and 1 where
 * the time is over that they have paid for.
 */
export interface Told {
  o: string
  n?: string
  m?: string
  ms?: string[]
  e?: number
}

export function groupNotice(type: MessageContentType, groupId: string, told: Told): Payload {
  return { type, binaryContent: Buffer.from(JSON.stringify({ g: groupId, ...told })).toString('base64') }
}

/** What the server alone writes may name people in its fields, also those who have left the group since. */
export const namingTypes = Object.entries(contentHandling)
  .filter(([, { fromClients }]) => !fromClients)
  .map(([type]) => type)

/** Whom such a message names beside its sender. */
export function namedIn({ type, content, binaryContent = '' }: Payload): string[] {
  if (type === MessageContentType.RecallMessage_Notification) return [content ?? '']
  const { m, ms = [], participants = [] } = recordIn(`${Buffer.from(binaryContent, 'base64')}`)
  return [m, ...ms, ...participants, recordIn(content).receiveUid].filter(Boolean)
}

/** The words of a friend request, as their author's first message. */
export const greetingText = (text: string): Payload => ({
  type: MessageContentType.Text,
  searchableContent: text,
})
export const greetingNotice: Payload = { type: MessageContentType.Friend_Greeting }
export const friendAddedNotice: Payload = { type: MessageContentType.Friend_Added }
