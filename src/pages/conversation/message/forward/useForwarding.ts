import { isolated } from '@/base/isolated'
import { ref } from 'vue'
import { ConnectionStatus, type Conversation, type Message } from '@/cvk'
import { goBack, toast } from '@/host'
import { isRecalled, store } from '@/store'

/** On a bad line the messages go on by themselves; the user needn't wait for that. */
const PATIENCE = 4000

const UNKNOWN = 'unknown'

/** Sends messages on, tells how it went and leaves the page. What was recalled meanwhile stays behind. */
export function useForwarding() {
  const busy = ref(false)

  /** `send` answers the chats that refused; when it fails the page stays as it is. */
  async function forward(
    messages: Message[],
    send: (messages: Message[]) => Promise<Conversation[]>,
    failure = '发送失败，请重试',
  ) {
    if (busy.value) return
    const left = messages.filter((message) => !isRecalled(message))
    if (!left.length) return toast('要转发的消息已经撤回或删除了')
    busy.value = true
    try {
      const refused = await Promise.race([send(left), waiting()])
      toast(refused === UNKNOWN ? '网络恢复后会自动发送' : outcome(refused))
      goBack()
    } catch {
      toast(failure)
    } finally {
      busy.value = false
    }
  }

  return { busy, forward }
}

function waiting() {
  const isConnected = store.state.misc.connectionStatus === ConnectionStatus.ConnectionStatusConnected
  return new Promise<typeof UNKNOWN>((done) => setTimeout(done, isConnected ? PATIENCE : 0, UNKNOWN))
}

function outcome(refused: Conversation[]) {
  const names = refused.map((conversation) =>
    isolated(store.getConversationInfo(conversation).conversation._target._displayName),
  )
  return names.length ? `没能发给${names.join('、')}` : '已发送'
}
