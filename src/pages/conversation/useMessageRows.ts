import { nextTick, ref, shallowRef, watch } from 'vue'
import { type ListedMessage, store } from '@/store'

/** The open conversation's messages as the list draws them, and the way to older ones. */
export function useMessageRows() {
  const state = store.state.conversation
  const rows = shallowRef<ListedMessage[]>(state.currentConversationMessageList)
  /** while it is set, the list keeps its place counted from the end */
  const isPrepending = ref(false)
  const isLoading = ref(false)
  const failed = ref(false)
  let isWhole = false

  // Older and newer messages may come in one update; the list can keep its place for one kind at a time.
  watch(
    () => state.currentConversationMessageList,
    async (messages) => {
      const ahead = rows.value.length ? messages.indexOf(rows.value[0]) : 0
      if (ahead > 0) {
        isPrepending.value = true
        rows.value = [...messages.slice(0, ahead), ...rows.value]
        await nextTick()
        isPrepending.value = false
      }
      rows.value = state.currentConversationMessageList
    },
  )

  function loadOlder(again = false) {
    if (isLoading.value || isWhole || (failed.value && !again) || !rows.value.length) return
    isLoading.value = true
    failed.value = false
    void store.loadConversationHistoryMessages(
      () => (isLoading.value = false),
      (hasFailed) => {
        isLoading.value = false
        failed.value = hasFailed
        isWhole = !hasFailed
      },
    )
  }

  return { rows, isPrepending, loadOlder, isLoading, failed }
}
