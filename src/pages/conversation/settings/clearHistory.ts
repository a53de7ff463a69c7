import { type Conversation, cvk } from '@/cvk'
import { confirm, hasImModule, notHere, toast } from '@/host'
import { store } from '@/store'

/** Deletes a chat's messages, if the user means it. What comes while the question stands open isn't meant. */
export async function clearHistory(conversation: Conversation) {
  if (!hasImModule()) return toast(notHere('清空聊天记录'))
  const { lastMessage } = cvk.getConversationInfo(conversation)
  const content = '是否清空所有聊天记录？此操作不可恢复'
  if (!(await confirm({ title: '确认清空', content, danger: true }))) return
  store.clearMessagesByTime(conversation, lastMessage?.timestamp ?? 0)
  toast('操作成功')
}
