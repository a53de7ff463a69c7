import { createGroupChat } from '@/app/createGroupChat'
import { $pickUsers } from '@/app/pageHelpers'
import { Config } from '@/base/config'
import { toast } from '@/host'
import { store } from '@/store'

/** With one picked friend the chat with them opens, with several a new group. */
export function startChat() {
  const { favContactList, friendList } = store.state.contact
  // The file transfer account is always there, once the friends are known.
  if (!friendList.length) return toast('好友列表还没有加载出来，请稍后再试')
  const users = [...favContactList, ...friendList].filter(({ uid }) => uid !== Config.FILE_HELPER_ID)
  $pickUsers({ users, successCB: createGroupChat })
}
