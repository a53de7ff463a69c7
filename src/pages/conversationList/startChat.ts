import { $go2ConversationPage, $pickUsers } from '@/app/pageHelpers'
import { Config } from '@/base/config'
import type { UserInfo } from '@/cvk'
import { confirm, hideLoading, network, showLoading, toast } from '@/host'
import { store } from '@/store'

/** With one picked friend the chat with them opens, with several a new group. */
export function startChat() {
  const { favContactList, friendList } = store.state.contact
  // The file transfer account is always there, once the friends are known.
  if (!friendList.length) return toast('好友列表还没有加载出来，请稍后再试')
  const users = [...favContactList, ...friendList].filter(({ uid }) => uid !== Config.FILE_HELPER_ID)
  $pickUsers({ users, successCB: createConversation })
}

function createConversation(users: UserInfo[]) {
  showLoading('正在创建…')
  const created = () => {
    hideLoading()
    $go2ConversationPage()
  }
  const failed = async () => {
    hideLoading()
    const content = '选好的人还在，检查网络后可以重试'
    if (await confirm({ title: '群聊创建失败', content, confirmText: '重试' })) createConversation(users)
  }
  if (users.length > 1 && !network.online) void failed()
  else store.createConversation(users, created, failed)
}
