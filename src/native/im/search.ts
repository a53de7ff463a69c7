import { withUnsent } from '@/base/withUnsent'
import type { Core } from './core'
import { keyOf } from './held'
import { having, type Fits } from './history'
import type { ConversationKey, MessageRow, Wanted } from './protocol'
import { OFFLINE } from './questions'
import type { NativeMessage, Views } from './views'

/** how many messages a search shows */
const FOUND = 200

/** Looks for what was said: at the server, or on the phone as long as there is no line. */
export function search(core: Core, views: Views, load: Load) {
  const said = (conversation: ConversationKey, word: string, fits: Fits = () => true) =>
    withUnsent(views.saved(conversation).list, views.unsent(conversation)).filter(
      (message) => holds(message, word) && fits(message),
    )

  return {
    searchMessage: (conversation: ConversationKey, keyword: string, withUser: string) =>
      load(conversation, { keyword, withUser, count: FOUND }).catch(
        orHere(() => said(conversation, keyword, having(withUser)).slice(-FOUND)),
      ),

    searchMessageByTypes: (
      conversation: ConversationKey,
      keyword: string,
      types: number[],
      _before: boolean,
      count: number,
      offset: number,
      withUser: string,
    ) =>
      load(conversation, { keyword, types, count, offset, withUser }).catch(
        orHere(() => {
          const found = said(conversation, keyword, having(withUser, types))
          return found.slice(-offset - count, Math.max(0, found.length - offset))
        }),
      ),

    searchConversation: (keyword: string, types: number[], lines: number[]) =>
      core.askNow('searchConversation', keyword, types, lines).then(
        (found: { count: number; message: MessageRow }[]) =>
          found.map(({ count, message }) => hit(count, views.message(message))),
        orHere(() =>
          views
            .conversations()
            .map(({ conversation }) => keyOf(conversation))
            .filter(({ type, line }) => types.includes(type) && lines.includes(line))
            .map((conversation) => said(conversation, keyword))
            .filter((found) => found.length)
            .map((found) => hit(found.length, found.at(-1)!))
            .sort((a, b) => b.timestamp - a.timestamp),
        ),
      ),
  }
}

type Load = (conversation: ConversationKey, wanted: Wanted) => Promise<NativeMessage[]>

const orHere =
  <T>(here: () => T) =>
  (code: unknown) => {
    if (code === OFFLINE) return here()
    throw code
  }

const holds = ({ content }: NativeMessage, word: string) =>
  !!content.searchableContent?.toLowerCase().includes(word.toLowerCase())

/** A conversation in which something was found, with the last message that has it. */
const hit = (count: number, message: NativeMessage) => ({
  conversation: message.conversation,
  marchedCount: count,
  marchedMessage: message,
  timestamp: message.timestamp,
})
