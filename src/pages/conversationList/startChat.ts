import { $pickUsers } from '@/app/pageHelpers'
import { fetchOrSay, toast } from '@/host'
import { store } from '@/store'

/** With one picked friend the chat with them opens, with several a new group. */
export async function startChat() {
  // The file transfer account is always there, once the friends are known.
  if (!store.state.contact.friendList.length) return toast('好友列表还没有加载出来，请稍后再试')
  const { createGroupChat } = await fetchOrSay(() => import('@/app/createGroupChat'))
  $pickUsers({ users: store.friendsToPick(), successCB: createGroupChat })
}
