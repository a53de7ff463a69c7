import { onMounted, onScopeDispose, type Ref, ref, watch } from 'vue'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { appVisible, keyboard, onBackPress, onHide } from '@/host'
import { store } from '@/store'

declare global {
  interface StorageItems {
    keyboardHeight: number
  }
}

/** What takes the text's place ("voice", "ptt") or the keyboard's; one at a time. */
type Panel = '' | 'voice' | 'ptt' | 'emoji' | 'ext'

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
    leaving = undefined
    panel.value = next
    if (!isBelow()) return
    store.setShouldAutoScrollToBottom(true)
    // Not every phone takes its keyboard away for a tap elsewhere.
    if (keyboard.height) (document.activeElement as HTMLElement | null)?.blur()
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

  /** Before the tap does what it was for: one on the way back leaves the chat, and not only the panel. */
  function closeBeside({ target }: Event) {
    if (
      isBelow() &&
      !bar.value?.contains(target as Node) &&
      bar.value?.closest('.page')?.contains(target as Node)
    ) {
      show('')
    }
  }
  onMounted(() => document.addEventListener('click', closeBeside, true))
  onScopeDispose(() => {
    clearTimeout(leaving)
    document.removeEventListener('click', closeBeside, true)
  })
  // Whoever comes back, as from a call, wants the chat.
  onHide(() => appVisible() && isBelow() && show(''))
  onBackPress(() => {
    if (!isBelow()) return false
    show('')
    return true
  })

  return { panel, height, isBelow, show, toggle, giveWay }
}
