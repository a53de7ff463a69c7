import { watch } from 'vue'
import { hasRealKeyboard } from '@/host'
import { giveBack } from '@/host/shell/holdKeyboard'

/** Once what lay over a page is closed, keys go on from where they were. A finger needs no such place. */
export function returnFocus(isOpen: () => boolean) {
  let before: Element | null = null
  const follow = (is: boolean) => {
    if (is) before = document.activeElement
    else if (before && hasRealKeyboard()) giveBack(before)
  }
  watch(isOpen, follow, { immediate: true })
}
