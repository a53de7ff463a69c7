import type { Conversation } from '@/cvk'
import { confirm, hasImModule, notHere, toast } from '@/host'
import { store } from '@/store'

/** Deletes a chat's messages on this phone, if the user means it. */
export async function clearHistory(conversation: Conversation) {
  if (!hasImModule()) return toast(notHere('清空聊天记录'))
  const content = '是否清空所有聊天记录？此操作不可恢复'
  if (!(await confirm({ title: '确认清空', content, danger: true }))) return
  store.clearMessages(conversation)
  toast('操作成功')
}
