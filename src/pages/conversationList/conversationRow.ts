import { isolated } from '@/base/isolated'
import { $t } from '@/base/texts'
import { ConversationType, MessageStatus, NotificationMessageContent } from '@/cvk'
import { ConversationDraftHelper, type ListedConversation, readMarks, store } from '@/store'

/** More would never fit, and a message can be as long as a book. */
const ONE_LINE = 100

interface RowText {
  /** stands out before the text */
  mark: string
  text: string
  /** after the text: how many have read it */
  read?: string
}

/** The line below a conversation's name: somebody calling for the user, their own draft, or the last message. */
export function rowText(info: ListedConversation): RowText {
  const { unreadMention, unreadMentionAll } = info.unreadCount
  const mentioned = unreadMention + unreadMentionAll > 0
  const draft = !mentioned && draftText(info)
  if (draft) return { mark: `[${$t('common.draft')}]`, text: draft.slice(0, ONE_LINE) }
  const isRefused = info.lastMessage?.status === MessageStatus.SendFailure
  const mark = mentioned ? '[有人@我]' : isRefused ? '[未发出]' : ''
  return { mark, text: lastMessageContent(info).slice(0, ONE_LINE), read: readText(info) }
}

/** Only the author of a group message hears how many have read it. */
function readText({ conversation, lastMessage }: ListedConversation) {
  if (conversation.type !== ConversationType.Group || lastMessage?.direction !== 0) return ''
  const count = readMarks.countOf(lastMessage)
  return count ? `已读 ${count}` : ''
}

/** Empty when there is nothing to go on with, or nowhere to send it. Other clients keep their drafts as markup. */
function draftText(info: ListedConversation) {
  if (!info.draft) return ''
  const open = store.state.conversation.currentConversationInfo?.conversation
  if (open?.equal(info.conversation) || store.whyClosed(info.conversation)) return ''
  const { text, quotedMessage } = ConversationDraftHelper.getConversationDraftEx(info)
  const plain = text
    .replace(/<img\b[^>]*>/gi, '[图片]')
    .replace(/<br\b[^>]*>/gi, '')
    .replaceAll('&nbsp;', ' ')
    .trim()
  return plain + (quotedMessage ? '...' : '')
}

function lastMessageContent({ conversation, lastMessage }: ListedConversation) {
  if (!lastMessage?.messageContent) return ''
  const { messageContent, direction, _from } = lastMessage
  const digest = messageContent.digest(lastMessage)
  const named =
    conversation.type === ConversationType.Group &&
    direction === 1 &&
    !(messageContent instanceof NotificationMessageContent)
  return named ? `${isolated(_from._displayName)}: ${digest}` : digest
}

export const badgeText = (unread: number) => (unread > 99 ? '99' : unread ? String(unread) : '')
