import { onScopeDispose, type Ref, watch } from 'vue'
import { store } from '@/store'

/** A burst of messages makes two reports: one at once, and one for all that came within this time. */
const REST = 300

/** Has others know that their messages are read, as long as the page shows them. */
export function useReadReports(shown: Ref<boolean>) {
  const state = store.state.conversation
  let resting: ReturnType<typeof setTimeout> | undefined
  let isBehind = false

  function report() {
    isBehind = !!resting
    if (resting || !shown.value || !state.currentConversationInfo) return
    const { conversation } = state.currentConversationInfo
    store.sendReadMessage({ conversation, msgs: state.currentConversationMessageList })
    resting = setTimeout(() => {
      resting = undefined
      if (isBehind) report()
    }, REST)
  }

  watch([shown, () => state.currentConversationMessageList], report)
  onScopeDispose(() => clearTimeout(resting))
}
