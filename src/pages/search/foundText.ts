import { CompositeMessageContent, LocationMessageContent, type Message } from '@/cvk'

const holds = (text: string, word: string) => text.toLowerCase().includes(word.trim().toLowerCase())

/** What a found message says, with the word in it: the digests of places and chat records leave out most. */
export function foundText(message: Message, word: string): string {
  const { messageContent: content } = message
  const digest = content.digest(message)
  if (content instanceof LocationMessageContent) return `${digest}：${content.title}`
  if (!(content instanceof CompositeMessageContent) || holds(digest, word)) return digest
  const line = content.messages.map((inner) => foundText(inner, word)).find((text) => holds(text, word))
  return line ? `${digest}：${line}` : digest
}
