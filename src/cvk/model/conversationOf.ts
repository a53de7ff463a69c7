import { Conversation } from './Conversation'

/** The conversation that a record of the IM module names: in an object of its own, or flat among its fields. */
export function conversationOf(given: any): Conversation {
  const { conversationType, type, target, line } = given.conversation ?? given
  return new Conversation(conversationType ?? type, target, line)
}
