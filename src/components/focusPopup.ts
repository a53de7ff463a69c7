import type { PopupInstance } from 'vant'
import { nextTick, unref } from 'vue'

/**
 * For a Popup's `open`: it takes the focus, so that Escape closes it, also when it is mounted open. What has it in there
 * keeps it.
 */
export async function focusPopup(popup: PopupInstance | null) {
  await nextTick()
  const sheet = unref(popup?.popupRef)
  if (!sheet?.contains(document.activeElement)) sheet?.focus()
}
