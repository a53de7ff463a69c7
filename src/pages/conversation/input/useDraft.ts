import { onBeforeUnmount, type Ref, watch } from 'vue'
import { type Conversation, QuoteInfo } from '@/cvk'
import { onHide } from '@/host'
import { ConversationDraftHelper, type ListedConversation, type Mention, store } from '@/store'

const PAUSE = 500

/** Keeps what is written with its conversation, and brings it back when the bar opens. */
export function useDraft(info: ListedConversation, text: Ref<string>, mentions: Ref<Mention[]>) {
  const state = store.state.conversation
  const conversation: Conversation = info.conversation
  let timer: ReturnType<typeof setTimeout> | undefined
  let isLeft = false
  /** What the bar held when draft and bar were last the same: who writes nothing here leaves the draft alone. */
  let kept = ''
  const held = () => JSON.stringify([text.value, mentions.value, state.quotedMessage?.messageId])

  function restoreDraft() {
    const draft = ConversationDraftHelper.getConversationDraftEx(info)
    if (draft.text || draft.quotedMessage) {
      // A name at the end needs its blank again, or what is written on would belong to it.
      const endsWithName = draft.mentions.some(({ displayName }) => draft.text.endsWith(`@${displayName}`))
      text.value = draft.text + (endsWithName ? ' ' : '')
      mentions.value = draft.mentions
      store.quoteMessage(draft.quotedMessage)
    }
    if (draft.text || draft.quotedMessage || !info.draft) kept = held()
  }

  function storeDraft() {
    clearTimeout(timer)
    if (isLeft || kept === held()) return
    kept = held()
    const written = text.value.replaceAll('\u200b', '').trim()
    const quote = state.quotedMessage && QuoteInfo.initWithMessage(state.quotedMessage)
    const picked = mentions.value.length ? mentions.value : null
    ConversationDraftHelper.setConversationDraft(conversation, written, quote, picked)
  }

  function autosaveDraft() {
    clearTimeout(timer)
    timer = setTimeout(storeDraft, PAUSE)
  }

  // At this moment the quote still belongs to the conversation that is being left.
  watch(
    () => conversation.equal(state.currentConversationInfo?.conversation),
    (isOpen) => {
      if (isOpen) return
      storeDraft()
      isLeft = true
    },
    { flush: 'sync' },
  )
  onHide(storeDraft)
  onBeforeUnmount(storeDraft)
  restoreDraft()

  return { autosaveDraft, storeDraft }
}
