import type { BarInShort } from '@/api'
import { $pickUsers } from '@/app/pageHelpers'
import { useSubmit } from '@/components/forms/useSubmit'
import { Conversation, ConversationType, lookUps, type UserInfo } from '@/cvk'
import { toast } from '@/host'
import { store } from '@/store'
import { sendBarCardMessage } from '@/store/barCards'

/** Has the user choose friends, sends each the bar's card and tells who got it. */
export function useInvitation() {
  const { submit } = useSubmit(
    async (bar: BarInShort, people: UserInfo[]) => {
      const chats = people.map(({ uid }) => new Conversation(ConversationType.Single, uid))
      const { refused, isWaiting } = await sendBarCardMessage(chats, bar)
      const names = refused.map(({ target }) => lookUps.userName(target))
      const invited = people.length - names.length
      const words = [
        invited && (isWaiting ? '网络恢复后会自动发送' : `已成功邀请${invited}位好友`),
        names.length && `没能发给${names.join('、')}`,
      ]
      toast(words.filter(Boolean).join('，'), { icon: names.length || isWaiting ? 'none' : 'success' })
    },
    { loading: '处理中...', failed: '邀请失败，请重试' },
  )

  return (bar: BarInShort) => {
    const successCB = (picked: UserInfo[]) => void (picked.length && submit(bar, picked))
    $pickUsers({ users: store.friendsToPick(), confirmTitle: '邀请', successCB })
  }
}
