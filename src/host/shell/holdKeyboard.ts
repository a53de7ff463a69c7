import { onMounted, onUnmounted, type Ref } from 'vue'

/** While something lies over the page the keyboard is its own; afterwards it goes back to where it was. */
export function holdKeyboard(element: Readonly<Ref<HTMLElement | null>>) {
  const before = document.activeElement as HTMLElement | null
  onMounted(() => element.value!.focus({ preventScroll: true }))
  onUnmounted(() => before?.focus({ preventScroll: true }))
}
