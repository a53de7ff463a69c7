import { shallowRef } from 'vue'
import { logAt } from '@/base/log'
import { cvk, type TextMessageContent } from '@/cvk'
import { type ListedMessage, store } from '@/store'

/** The message that this one quotes, from here or from the server. */
export function useQuotedMessage({ messageContent }: ListedMessage) {
  const quoted = shallowRef<ListedMessage | null>(null)
  const uid = (messageContent as TextMessageContent).quoteInfo?.messageUid
  if (!uid) return quoted
  quoted.value = store.getMessageByUid(uid.toString())
  if (!quoted.value) {
    cvk.loadRemoteMessage(
      uid,
      ([message]) => (quoted.value = message && store._patchMessage(message)),
      (code) => logAt('error', __AT__, 'load remote message error', uid.toString(), code),
    )
  }
  return quoted
}
