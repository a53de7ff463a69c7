import { Conversation, ConversationType } from '@/cvk'
import { setCurrentConversation } from '@/store/openConversation'
import { $go2ConversationPage } from './pageHelpers'

export function openChat(userId: string) {
  void setCurrentConversation(new Conversation(ConversationType.Single, userId))
  $go2ConversationPage()
}
