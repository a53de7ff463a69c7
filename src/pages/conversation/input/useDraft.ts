import { onBeforeUnmount, type Ref, watch } from 'vue'
import { cvk, QuoteInfo } from '@/cvk'
import { onHide } from '@/host'
import { ConversationDraftHelper, isConnected, type ListedConversation, type Mention, store } from '@/store'

const PAUSE = 500

/**
 * Keeps what is written with its conversation, where the user's other phones have it too. A bar that is empty, or in
 * which nothing was changed, follows the stored draft. What is written or sent here takes the place of the draft that
 * the bar knew, and of no other: what another phone has stored since stays.
 */
export function useDraft(
  { conversation, draft }: ListedConversation,
  text: Ref<string>,
  mentions: Ref<Mention[]>,
) {
  const state = store.state.conversation
  let timer: ReturnType<typeof setTimeout> | undefined
  let isLeft = false
  /** The stored draft when the bar last had the same, and what it held then. */
  let known: string
  let kept: string
  const held = () => JSON.stringify([text.value, mentions.value, state.quotedMessage?.messageId])
  const written = () => text.value.replaceAll('\u200b', '').trim()
  const stored = () => cvk.getConversationInfo(conversation).draft

  /** Puts a draft before what the bar holds. */
  function takeUp(draft: string) {
    const taken = ConversationDraftHelper.getConversationDraftEx({ draft })
    // A name at the end needs its blank again, or what is written on would belong to it.
    const endsWithName = taken.mentions.some(({ displayName }) => taken.text.endsWith(`@${displayName}`))
    text.value = [taken.text + (endsWithName ? ' ' : ''), text.value].filter(Boolean).join('\n')
    mentions.value = [...taken.mentions, ...mentions.value]
    store.quoteMessage(state.quotedMessage ?? taken.quotedMessage)
  }

  function follow(draft: string) {
    text.value = ''
    mentions.value = []
    store.quoteMessage(null)
    takeUp(draft)
    known = draft
    kept = held()
  }

  /** `ends`: nobody writes on for now, so that the text of another phone can come into the bar. */
  function keepDraft(ends: boolean) {
    clearTimeout(timer)
    if (isLeft) return
    const draft = stored()
    const isUntouched = kept === held()
    // Before there is a connection the phone may know of no draft.
    const isNew = draft !== known && isConnected()
    if (isNew && (isUntouched || (!written() && !state.quotedMessage))) return follow(draft)
    if (isUntouched || (isNew && draft && !ends)) return
    if (isNew) takeUp(draft)
    const quote = state.quotedMessage && QuoteInfo.initWithMessage(state.quotedMessage)
    const picked = mentions.value.length ? mentions.value : null
    ConversationDraftHelper.setConversationDraft(conversation, written(), quote, picked)
    known = stored()
    kept = held()
  }

  follow(draft)
  watch([text, () => state.quotedMessage, () => state.currentConversationInfo?.draft], () => {
    clearTimeout(timer)
    const isWriting = text.value && kept !== held()
    timer = setTimeout(keepDraft, isWriting ? PAUSE : 0, false)
  })
  // At this moment the quote still belongs to the conversation that is being left.
  watch(
    () => conversation.equal(state.currentConversationInfo?.conversation),
    (isOpen) => {
      if (isOpen) return
      keepDraft(true)
      isLeft = true
    },
    { flush: 'sync' },
  )
  onHide(() => keepDraft(true))
  onBeforeUnmount(() => keepDraft(true))
}
