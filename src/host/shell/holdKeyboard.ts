import { onMounted, onUnmounted, type Ref } from 'vue'
import { shell } from '../pages'

/** While something lies over the page the keyboard is its own; afterwards it goes back to where it was. */
export function holdKeyboard(element: Readonly<Ref<HTMLElement | null>>) {
  const before = document.activeElement
  onMounted(() => element.value!.focus({ preventScroll: true }))
  onUnmounted(() => giveBack(before))
}

/** Where that can't have it, the page on top does. */
export function giveBack(before: Element | null) {
  ;(before as HTMLElement | null)?.focus({ preventScroll: true })
  const now = document.activeElement as HTMLElement | null
  // What fades away still has it.
  if (now !== before && now?.closest('[aria-modal=true]')) now.blur()
  for (const page of shell.alive) page.takeFocus(before)
}
