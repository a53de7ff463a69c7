import {
  type Conversation,
  type ConversationInfo,
  cvk,
  longToString,
  Message,
  numberizeLongField,
  type QuoteInfo,
  stringifyLongField,
  TextMessageContent,
  toLong,
} from '@/cvk'
import { _patchMessage, getMessageByUid } from './messages'
import type { ListedMessage } from './records'

/** Somebody picked after an "@", as long as the text isn't sent. */
export interface Mention {
  uid: string
  displayName: string
}

export interface Draft {
  text: string
  quotedMessage: ListedMessage | null
  mentions: Mention[]
}

const nothing = (text = ''): Draft => ({ text, quotedMessage: null, mentions: [] })

/** What is written and not yet sent, kept with its conversation. */
export class ConversationDraftHelper {
  /** In place of the draft `known`, if not of the present one. Answers the draft as it is stored. */
  static setConversationDraft(
    conversation: Conversation,
    text: string,
    quoteInfo: QuoteInfo | null,
    mentions: Mention[] | null = null,
    known?: string,
  ) {
    if (!text && !quoteInfo) return ConversationDraftHelper.clearConversationDraft(conversation, known)
    const quote = quoteInfo && { ...quoteInfo, messageUid: longToString(quoteInfo.messageUid) }
    const json = JSON.stringify({ content: text, mentions, quoteInfo: quote })
    const draft = numberizeLongField(json, 'messageUid')
    cvk.setConversationDraft(conversation, draft, known)
    return draft
  }

  static getConversationDraftEx(info: Pick<ConversationInfo, 'conversation' | 'draft'> | null): Draft {
    const draft = info?.draft ?? ''
    if (!draft.startsWith('{')) return nothing(draft)
    try {
      const { content, quoteInfo, mentions } = JSON.parse(stringifyLongField(draft, 'messageUid'))
      return {
        text: content ?? '',
        quotedMessage: quoteInfo && (getMessageByUid(quoteInfo.messageUid) ?? quotedBy(info!, quoteInfo)),
        mentions: mentions ?? [],
      }
    } catch {
      return nothing(draft)
    }
  }

  static clearConversationDraft(conversation: Conversation, known?: string) {
    cvk.setConversationDraft(conversation, '', known)
    return ''
  }
}

/** A quoted message that isn't on this phone: what the draft says of it is all that an answer needs. */
function quotedBy({ conversation }: Pick<ConversationInfo, 'conversation'>, quote: QuoteInfo) {
  const message = new Message(conversation, new TextMessageContent(quote.messageDigest))
  return _patchMessage(Object.assign(message, { from: quote.userId, messageUid: toLong(quote.messageUid) }))
}
