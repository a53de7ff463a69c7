import { Conversation, ConversationType } from '@/cvk'
import { setCurrentConversation } from '@/store/openConversation'
import { $go2ConversationPage } from './pageHelpers'

/** With somebody, unless the type says that the target is something else. */
export function openChat(
  target: string,
  type = ConversationType.Single,
  how?: Parameters<typeof $go2ConversationPage>[0],
) {
  void setCurrentConversation(new Conversation(type, target))
  $go2ConversationPage(how)
}
