import { shallowRef } from 'vue'
import { logAt } from '@/base/log'
import { onConnected } from '@/components/onConnected'
import { useEvent } from '@/components/useEvent'
import { cvk, EventType, isLongEqual, type TextMessageContent } from '@/cvk'
import { type ListedMessage, store } from '@/store'

/** The message that this one quotes, from here or from the server. */
export function useQuotedMessage({ messageContent }: ListedMessage) {
  const quoted = shallowRef<ListedMessage | null>(null)
  const uid = (messageContent as TextMessageContent).quoteInfo?.messageUid
  if (!uid) return quoted

  const find = () => (quoted.value = store.getMessageByUid(uid.toString()))
  useEvent(cvk.eventEmitter, EventType.RecallMessage, (_operator, recalled) => {
    if (isLongEqual(recalled, uid)) find()
  })

  const fetch = () =>
    cvk.loadRemoteMessage(
      uid,
      ([message]) => (quoted.value = message && store._patchMessage(message)),
      (code) => logAt('error', __AT__, 'load remote message error', uid.toString(), code),
    )
  onConnected(() => quoted.value || fetch())
  if (!find()) fetch()
  return quoted
}
