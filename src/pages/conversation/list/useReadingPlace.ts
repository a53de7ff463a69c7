import type { Virtualizer } from 'virtua/vue'
import { computed, nextTick, onBeforeUnmount, onMounted, type Ref, ref, watch } from 'vue'
import { type ListedMessage, store } from '@/store'

type List = InstanceType<typeof Virtualizer>

/** Who comes back as close to the end as this follows what comes. */
const NEAR_END = 100
const MARGIN_BELOW = 12
const SETTING_OUT = 200

/** Follows the end of the chat while it is in view, and leaves a reader further up in peace. */
export function useReadingPlace(
  scroller: Ref<HTMLElement | undefined>,
  list: Ref<List | undefined>,
  rows: Ref<ListedMessage[]>,
) {
  const state = store.state.conversation
  const isAway = computed(() => !state.shouldAutoScrollToBottom)
  const unseen = ref(0)
  const isFar = ref(false)
  let last = { offset: 0, distance: 0 }

  /** when the reader last set out upwards: in a lively chat the list may have been at its end again before it moved */
  let leftAt = -Infinity
  let fingerAt = 0

  function headFor(way: number) {
    if (!way) return
    const leaves = way < 0 && scroller.value!.scrollTop > 0
    leftAt = leaves ? performance.now() : -Infinity
    if (leaves) store.setShouldAutoScrollToBottom(false)
  }

  function touched({ type, touches }: TouchEvent) {
    const { clientY } = touches[0]!
    if (type === 'touchmove') headFor(fingerAt - clientY)
    fingerAt = clientY
  }

  function toEnd() {
    store.setShouldAutoScrollToBottom(true)
    follow()
  }

  function follow() {
    if (rows.value.length)
      list.value?.scrollToIndex(rows.value.length - 1, { align: 'end', offset: MARGIN_BELOW })
  }

  // Only the reader's own way up leaves the end, however short it is: a list that grows below widens the distance,
  // one that shrinks above takes the offset back, and neither does both.
  function onScroll(offset: number) {
    const { scrollHeight, clientHeight } = scroller.value!
    const distance = scrollHeight - offset - clientHeight
    if (offset < last.offset && distance > last.distance + 1) store.setShouldAutoScrollToBottom(false)
    else if (distance < (offset > last.offset ? NEAR_END : 1) && performance.now() - leftAt > SETTING_OUT)
      store.setShouldAutoScrollToBottom(true)
    isFar.value = distance > NEAR_END
    last = { offset, distance }
  }

  watch(rows, async (messages, before) => {
    if (!isAway.value) {
      await nextTick()
      return isAway.value || follow()
    }
    const last = messages.indexOf(before.at(-1)!)
    const isNews = (one: ListedMessage) => one.direction === 1 && !before.includes(one)
    if (last >= 0) unseen.value += messages.slice(last + 1).filter(isNews).length
  })
  watch(isAway, (away) => away || (unseen.value = 0))

  // The keyboard opens, the input grows, a picture comes late: the end stays in view.
  const sizes = new ResizeObserver(() => isAway.value || follow())
  onMounted(() => {
    const element = scroller.value!
    element.addEventListener('wheel', ({ deltaY }) => headFor(deltaY), { passive: true })
    element.addEventListener('touchstart', touched, { passive: true })
    element.addEventListener('touchmove', touched, { passive: true })
    sizes.observe(element)
    sizes.observe(element.firstElementChild!)
  })
  onBeforeUnmount(() => sizes.disconnect())

  /** A step away from the end needs no way back, unless something has come there. */
  const offersEnd = computed(() => isAway.value && (isFar.value || unseen.value > 0))

  return { onScroll, toEnd, offersEnd, unseen }
}
