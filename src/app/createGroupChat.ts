import { isolated } from '@/base/isolated'
import { session } from '@/base/session'
import { type Conversation, cvk, type UserInfo } from '@/cvk'
import { confirm, network, showLoading, toast, waiting } from '@/host'
import { store } from '@/store'
import { openChat } from './openChat'

/** Opens a new group of several people, or the chat with one. After a failure the same people can be tried again. */
export function createGroupChat(users: UserInfo[], gid: string = crypto.randomUUID()) {
  const wait = showLoading('正在创建…')
  const created = ({ type, target }: Conversation) => {
    const isAwaited = waiting() === wait
    wait.end()
    // Who has gone on meanwhile may be writing elsewhere.
    if (!isAwaited) return toast('群聊已创建，在消息列表里')
    openChat(target, type)
    if (users.length > 1) toast(leftOut(target, users))
  }
  const failed = async () => {
    wait.end()
    const content = '选好的人还在，检查网络后可以重试'
    if (!(await confirm({ title: '群聊创建失败', content, confirmText: '重试' }))) return
    const line = showLoading('正在创建…')
    await session.within(store.reconnect()).catch(line.stop)
    line.end()
    if (!line.signal.aborted) createGroupChat(users, gid)
  }
  if (users.length > 1 && !network.online) void failed()
  else store.createConversation(users, created, failed, gid)
}

/** Names those who let nobody add them to a group, or not this user, if there are any. */
export function leftOut(groupId: string, users: UserInfo[]) {
  const names = users
    .filter(({ uid }) => !cvk.getGroupMember(groupId, uid))
    .map((user) => isolated(cvk.getUserDisplayNameEx(user)))
  return names.length ? `${names.join('、')}没能加入群聊` : ''
}
