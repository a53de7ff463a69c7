import { cvk } from '@/cvk'
import { toggled } from './pick'
import type { ListedMessage } from './records'
import { conversationState as state, pickState } from './state'

/** What the chat page and the views of its messages share. */
export const chatView = {
  quoteMessage: (message: ListedMessage | null) => void (state.quotedMessage = message),

  /** One voice message plays at a time; without one, none does. */
  playVoice: (message: ListedMessage | null = null) => void (state.currentVoiceMessage = message),

  toggleMessageMultiSelection(message?: ListedMessage) {
    state.enableMessageMultiSelection = !state.enableMessageMultiSelection
    pickState.messages = state.enableMessageMultiSelection && message ? [message] : []
  },

  selectOrDeselectMessage(message: ListedMessage) {
    const same = ({ messageId }: ListedMessage) => messageId === message.messageId
    pickState.messages = toggled(pickState.messages, message, same)
  },

  /** Deletes them on this phone. */
  deleteSelectedMessages() {
    state.enableMessageMultiSelection = false
    const ids = pickState.messages.map(({ messageId }) => messageId).sort((a, b) => a - b)
    for (const id of ids) cvk.deleteMessage(id)
    pickState.messages = []
  },

  /** Whether the chat's end is in view and new messages are to be followed. */
  setShouldAutoScrollToBottom: (follow: boolean) => void (state.shouldAutoScrollToBottom = follow),

  addDownloadingMessage(messageId: number) {
    state.downloadingMessages.push({ messageId, progress: 0, total: Number.MAX_SAFE_INTEGER })
  },

  getDownloadingMessageStatus: (messageId: number) =>
    state.downloadingMessages.find((download) => download.messageId === messageId),

  isDownloadingMessage: (messageId: number) => !!chatView.getDownloadingMessageStatus(messageId),
}
