import { onBeforeUnmount, onMounted, reactive, type Ref } from 'vue'
import type { Page } from '../page'

const ENOUGH = 56

/** Pulling a page down that is at its top refreshes it, when the page has something to refresh. */
export function usePull(scroller: Readonly<Ref<HTMLElement | null>>, page: Page) {
  const pull = reactive({ distance: 0, refreshing: false })
  let from: number | undefined

  function start(event: TouchEvent) {
    const free = page.hears('pullDown') && !pull.refreshing && scroller.value!.scrollTop <= 0
    from = free ? event.touches[0]!.clientY : undefined
  }

  function move(event: TouchEvent) {
    if (from === undefined) return
    const way = event.touches[0]!.clientY - from
    if (way <= 0 && !pull.distance) return
    pull.distance = Math.max(0, Math.min(way / 2, ENOUGH * 1.5))
    if (event.cancelable) event.preventDefault()
  }

  async function end() {
    if (from === undefined) return
    from = undefined
    if (pull.distance >= ENOUGH) {
      pull.distance = ENOUGH
      pull.refreshing = true
      await Promise.allSettled(page.run('pullDown'))
      pull.refreshing = false
    }
    pull.distance = 0
  }

  onMounted(() => {
    scroller.value!.addEventListener('touchstart', start, { passive: true })
    scroller.value!.addEventListener('touchmove', move, { passive: false })
    scroller.value!.addEventListener('touchend', end)
    scroller.value!.addEventListener('touchcancel', end)
  })
  onBeforeUnmount(() => (from = undefined))
  return pull
}
