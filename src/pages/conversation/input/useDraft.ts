import { onBeforeUnmount, type Ref, watch } from 'vue'
import { cvk, QuoteInfo } from '@/cvk'
import { onHide } from '@/host'
import { ConversationDraftHelper, type ListedConversation, type Mention, store } from '@/store'

const PAUSE = 500

/**
 * Keeps what is written with its conversation, where the user's other phones have it too. A bar in which nothing was
 * changed follows the stored draft. What is written or sent here takes the place of the draft that the bar knew; the
 * server keeps what another phone has stored meanwhile, ahead of it.
 */
export function useDraft(
  { conversation, draft }: ListedConversation,
  text: Ref<string>,
  mentions: Ref<Mention[]>,
) {
  const state = store.state.conversation
  let timer: ReturnType<typeof setTimeout> | undefined
  let isLeft = false
  /** the draft that the bar holds, and what it held when that was read or written */
  let known: string
  let kept: string
  /** the last stored draft that the bar has taken note of */
  let seen: string
  const held = () => JSON.stringify([text.value, mentions.value, state.quotedMessage?.messageId])
  const isUntouched = () => kept === held()
  const written = () => text.value.replaceAll('\u200b', '').trim()
  const stored = () => cvk.getConversationInfo(conversation).draft

  function follow(draft: string) {
    seen = draft
    const taken = ConversationDraftHelper.getConversationDraftEx({ conversation, draft })
    // What another phone has stored ahead of these words waits until they have gone out.
    if (written() && `\n${taken.text}`.endsWith(`\n${written()}`)) return
    // A name at the end needs its blank again, or what is written on would belong to it.
    const endsWithName = taken.mentions.some(({ displayName }) => taken.text.endsWith(`@${displayName}`))
    text.value = taken.text + (endsWithName ? ' ' : '')
    mentions.value = taken.mentions
    store.quoteMessage(taken.quotedMessage)
    known = draft
    kept = held()
  }

  function keepDraft() {
    clearTimeout(timer)
    if (isLeft) return
    if (!isUntouched()) {
      const quote = state.quotedMessage && QuoteInfo.initWithMessage(state.quotedMessage)
      const picked = mentions.value.length ? mentions.value : null
      known = ConversationDraftHelper.setConversationDraft(conversation, written(), quote, picked, known)
      kept = held()
    }
    if (stored() !== seen) follow(stored())
  }

  follow(draft)
  watch([text, () => state.quotedMessage, () => state.currentConversationInfo?.draft], () => {
    clearTimeout(timer)
    timer = setTimeout(keepDraft, text.value && !isUntouched() ? PAUSE : 0)
  })
  // At this moment the quote still belongs to the conversation that is being left.
  watch(
    () => conversation.equal(state.currentConversationInfo?.conversation),
    (isOpen) => {
      if (isOpen) return
      keepDraft()
      isLeft = true
    },
    { flush: 'sync' },
  )
  onHide(keepDraft)
  onBeforeUnmount(keepDraft)

  return { isUntouched }
}
