import type { PopupInstance } from 'vant'
import { nextTick, unref } from 'vue'

/** For a Popup's `open`: it takes the focus, so that Escape closes it, also when it is mounted open. */
export async function focusPopup(popup: PopupInstance | null) {
  await nextTick()
  unref(popup?.popupRef)?.focus()
}
