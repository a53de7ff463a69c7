import type { UserInfo } from '@/cvk'
import { confirm, hideLoading, network, showLoading } from '@/host'
import { store } from '@/store'
import { $go2ConversationPage } from './pageHelpers'

/** Opens a new group of several people, or the chat with one. After a failure the same people can be tried again. */
export function createGroupChat(users: UserInfo[]) {
  showLoading('正在创建…')
  const created = () => {
    hideLoading()
    $go2ConversationPage()
  }
  const failed = async () => {
    hideLoading()
    const content = '选好的人还在，检查网络后可以重试'
    if (await confirm({ title: '群聊创建失败', content, confirmText: '重试' })) createGroupChat(users)
  }
  if (users.length > 1 && !network.online) void failed()
  else store.createConversation(users, created, failed)
}
