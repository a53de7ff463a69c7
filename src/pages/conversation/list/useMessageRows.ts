import { nextTick, ref, shallowRef, watch } from 'vue'
import { ConnectionStatus } from '@/cvk'
import { type ListedMessage, store } from '@/store'
import { breakRuns } from '../message/runs'

/**
 * The open conversation's messages as the list draws them, and the way to older ones. `firstInView` tells which
 * row that is.
 */
export function useMessageRows(firstInView: () => number) {
  const state = store.state.conversation
  const rows = shallowRef<ListedMessage[]>(state.currentConversationMessageList)
  breakRuns(rows.value)
  /** while it is set, the list keeps its place counted from the end */
  const isShifting = ref(false)
  const isLoading = ref(false)
  const failed = ref(false)
  /** nothing is older than this message: a list that begins with another one may have lost its beginning */
  let oldest: ListedMessage | undefined

  // The list can keep its place from the start or from the end: what changes above the window comes first.
  watch(
    () => state.currentConversationMessageList,
    async (messages) => {
      breakRuns(messages)
      const { from, to } = whereItWent(rows.value, messages, firstInView())
      if (from !== to) {
        isShifting.value = true
        rows.value = [...messages.slice(0, to), ...rows.value.slice(from)]
        await nextTick()
        isShifting.value = false
      }
      rows.value = state.currentConversationMessageList
    },
  )

  function loadOlder(again = false) {
    const first = state.currentConversationMessageList[0]
    if (isLoading.value || !first || first === oldest || (failed.value && !again)) return
    isLoading.value = true
    failed.value = false
    void store.loadConversationHistoryMessages(
      () => (isLoading.value = false),
      (hasFailed) => {
        isLoading.value = false
        failed.value = hasFailed
        if (!hasFailed) oldest = state.currentConversationMessageList[0]
      },
    )
  }

  watch(
    () => store.state.misc.connectionStatus,
    (status) => status === ConnectionStatus.ConnectionStatusConnected && failed.value && loadOlder(true),
  )

  return { rows, isShifting, loadOlder, isLoading, failed }
}

/** Where the first row in view that is still there stood and stands. */
function whereItWent(before: ListedMessage[], after: ListedMessage[], inView: number) {
  if (before[inView] === after[inView]) return { from: inView, to: inView }
  const places = new Map(after.map((message, place) => [message, place]))
  const from = before.findIndex((message, place) => place >= inView && places.has(message))
  return { from, to: places.get(before[from]) ?? from }
}
