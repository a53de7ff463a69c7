import { leftOut } from '@/app/createGroupChat'
import { openChat } from '@/app/openChat'
import { CHAT_PAGE } from '@/app/routes'
import { isolated } from '@/base/isolated'
import { useSubmit } from '@/components/forms/useSubmit'
import { ConversationType, type Message } from '@/cvk'
import { pageStack, toast, useLeave } from '@/host'
import { store } from '@/store'
import { type Forwarding, isGone } from '@/store/forwarding'

/**
 * Sends messages on, tells how it went and leaves the page. What was recalled meanwhile stays behind. `failed`: says that
 * nothing was sent; then the page stays as it is.
 */
export function useForwarding(failed = '发送失败，请重试') {
  const leave = useLeave()
  const { submit: forward, busy } = useSubmit(
    async (messages: Message[], send: (messages: Message[]) => Promise<Forwarding>) => {
      const left = messages.filter((message) => !isGone(message))
      if (!left.length) return toast('要转发的消息已经撤回或删除了')
      const done = await send(left)
      toast(outcome(done))
      // Who has gone back meanwhile may be writing in another chat. Above other pages no chat opens.
      const isInChat = leave() && `/${pageStack().at(-1)?.route}` === CHAT_PAGE
      if (isInChat && done.made) openChat(done.made.target, done.made.type)
    },
    { failed },
  )
  return { busy, forward }
}

function outcome({ refused, isWaiting, made, people = [] }: Forwarding) {
  const names = refused.map((conversation) =>
    isolated(store.getConversationInfo(conversation).conversation._target._displayName),
  )
  if (names.length) return `没能发给${names.join('、')}`
  const missing = made?.type === ConversationType.Group && leftOut(made.target, people)
  return [isWaiting ? '网络恢复后会自动发送' : '已发送', missing].filter(Boolean).join('，')
}
