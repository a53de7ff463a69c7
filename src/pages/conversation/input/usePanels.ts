import { onMounted, onScopeDispose, type Ref, ref, watch } from 'vue'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { keyboard, onBackPress } from '@/host'
import { store } from '@/store'

declare global {
  interface StorageItems {
    keyboardHeight: number
  }
}

/** What takes the text's place ("voice") or the keyboard's; one at a time. */
type Panel = '' | 'voice' | 'emoji' | 'ext'

const USUAL_KEYBOARD = 300
/** A keyboard that hasn't come by then is a real one. */
const PATIENCE = 500

export function usePanels(bar: Readonly<Ref<HTMLElement | null>>) {
  const panel = ref<Panel>('')
  const height = ref(getStorageItem('keyboardHeight') || USUAL_KEYBOARD)
  let leaving: ReturnType<typeof setTimeout> | undefined
  const isBelow = () => panel.value === 'emoji' || panel.value === 'ext'

  function show(next: Panel) {
    clearTimeout(leaving)
    panel.value = next
    if (isBelow()) store.setShouldAutoScrollToBottom(true)
  }
  const toggle = (which: Panel) => show(panel.value === which ? '' : which)

  /** Makes room for the keyboard once it is there, so that nothing jumps. */
  function giveWay() {
    const comes = matchMedia('(pointer: coarse)').matches
    if (isBelow() && comes && !keyboard.height) leaving = setTimeout(show, PATIENCE, '')
    else show('')
  }
  watch(
    () => keyboard.height,
    (now) => {
      if (!now) return
      if (leaving) show('')
      height.value = now
      setStorageItem('keyboardHeight', now)
    },
  )

  function closeBeside({ target }: Event) {
    if (
      isBelow() &&
      !bar.value?.contains(target as Node) &&
      bar.value?.closest('.page')?.contains(target as Node)
    ) {
      show('')
    }
  }
  onMounted(() => document.addEventListener('pointerdown', closeBeside))
  onScopeDispose(() => {
    clearTimeout(leaving)
    document.removeEventListener('pointerdown', closeBeside)
  })
  onBackPress(() => {
    if (!isBelow()) return false
    show('')
    return true
  })

  return { panel, height, show, toggle, giveWay }
}
