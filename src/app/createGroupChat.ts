import type { Conversation, UserInfo } from '@/cvk'
import { confirm, hideLoading, network, pageStack, showLoading, toast } from '@/host'
import { store } from '@/store'
import { openChat } from './openChat'
import { CHAT_PAGE } from './routes'

/** Opens a new group of several people, or the chat with one. After a failure the same people can be tried again. */
export function createGroupChat(users: UserInfo[]) {
  showLoading('正在创建…')
  const created = ({ type, target }: Conversation) => {
    hideLoading()
    // Who has gone to another chat meanwhile may be writing there.
    if (`/${pageStack().at(-1)?.route}` === CHAT_PAGE) toast('群聊已创建，在消息列表里')
    else openChat(target, type)
  }
  const failed = async () => {
    hideLoading()
    const content = '选好的人还在，检查网络后可以重试'
    if (await confirm({ title: '群聊创建失败', content, confirmText: '重试' })) createGroupChat(users)
  }
  if (users.length > 1 && !network.online) void failed()
  else store.createConversation(users, created, failed)
}
