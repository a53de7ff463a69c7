import { shallowRef } from 'vue'
import type { Conversation, ConversationType } from '@/cvk'
import { openerChannel } from '@/host'
import { store } from '@/store'

/** The conversation that the page is about: its opener's, else the open one. */
export function useOpenedConversation(type: ConversationType) {
  const open = store.state.conversation.currentConversationInfo?.conversation
  const conversation = shallowRef<Conversation | undefined>(open?.type === type ? open : undefined)
  openerChannel().on('conversationInfo', (sent) => (conversation.value = sent.conversationInfo.conversation))
  return conversation
}
