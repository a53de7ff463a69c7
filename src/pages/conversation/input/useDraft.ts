import { onBeforeUnmount, type Ref, watch } from 'vue'
import { useEvent } from '@/components/useEvent'
import { type Conversation, cvk, EventType, QuoteInfo, TextMessageContent } from '@/cvk'
import { onHide, onShow } from '@/host'
import { ConversationDraftHelper, type ListedConversation, type Mention, store } from '@/store'

const PAUSE = 500

/**
 * Keeps what is written with its conversation, and brings it back when the bar opens. The user's other phones have the
 * same draft and write it too.
 */
export function useDraft(info: ListedConversation, text: Ref<string>, mentions: Ref<Mention[]>) {
  const state = store.state.conversation
  const conversation: Conversation = info.conversation
  let timer: ReturnType<typeof setTimeout> | undefined
  let isLeft = false
  /** What the bar held when draft and bar were last the same: who writes nothing here leaves the draft alone. */
  let kept = ''
  const held = () => JSON.stringify([text.value, mentions.value, state.quotedMessage?.messageId])
  const written = () => text.value.replaceAll('\u200b', '').trim()
  const stored = () => cvk.getConversationInfo(conversation).draft

  function restoreDraft(info: Pick<ListedConversation, 'draft'>) {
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

  /** What was written on another phone while this bar stood open and empty is there to be written on. */
  function takeUpDraft() {
    if (!text.value && !state.quotedMessage) restoreDraft({ draft: stored() })
  }

  function storeDraft() {
    clearTimeout(timer)
    // Another phone may have emptied the draft, with a text of its own.
    if (isLeft || (kept === held() && !(written() && !stored()))) return
    kept = held()
    const quote = state.quotedMessage && QuoteInfo.initWithMessage(state.quotedMessage)
    const picked = mentions.value.length ? mentions.value : null
    ConversationDraftHelper.setConversationDraft(conversation, written(), quote, picked)
  }

  function dropDraft() {
    text.value = ''
    mentions.value = []
    store.quoteMessage(null)
    kept = held()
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
  restoreDraft(info)
  onShow(takeUpDraft)
  useEvent(cvk.eventEmitter, EventType.ReceiveMessage, ({ conversation: to, direction, messageContent }) => {
    const isOwnText = direction === 0 && messageContent instanceof TextMessageContent
    const isSame = isOwnText && conversation.equal(to) && messageContent.content.trim() === written()
    if (isSame && kept === held()) dropDraft()
  })

  return { autosaveDraft, storeDraft, takeUpDraft }
}
