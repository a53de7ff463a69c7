import { onMounted, onUnmounted, type Ref } from 'vue'
import { insist } from '@/base/insist'

/** While something lies over the page the keyboard is its own; afterwards it goes back to where it was. */
export function holdKeyboard(element: Readonly<Ref<HTMLElement | null>>) {
  onMounted(() => element.value!.focus({ preventScroll: true }))
  onUnmounted(() => giveBack(true))
}

export const giveBack = (toWhereItWas: boolean) =>
  void insist(() => import('../focus')).then(({ goOn }) => goOn(toWhereItWas))
