import { MessageContentType } from '../../src/cvk/messages/contentTypes'
import type { Payload } from '../../src/native/im/protocol'

/** What a group notice tells besides its group: the acting user, a text or flag, a member, several members. */
export interface Told {
  o: string
  n?: string
  m?: string
  ms?: string[]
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
