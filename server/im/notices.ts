import { MessageContentType } from '../../src/cvk/messages/contentTypes'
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

/** The words of a friend request, as their author's first message. */
export const greetingText = (text: string): Payload => ({
  type: MessageContentType.Text,
  searchableContent: text,
})
export const greetingNotice: Payload = { type: MessageContentType.Friend_Greeting }
export const friendAddedNotice: Payload = { type: MessageContentType.Friend_Added }
