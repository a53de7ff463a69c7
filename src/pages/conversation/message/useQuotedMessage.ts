import { onScopeDispose, shallowRef } from 'vue'
import { logAt } from '@/base/log'
import { cvk, EventType, isLongEqual, type Long, type TextMessageContent } from '@/cvk'
import { type ListedMessage, store } from '@/store'

/** The message that this one quotes, from here or from the server. */
export function useQuotedMessage({ messageContent }: ListedMessage) {
  const quoted = shallowRef<ListedMessage | null>(null)
  const uid = (messageContent as TextMessageContent).quoteInfo?.messageUid
  if (!uid) return quoted

  const find = () => (quoted.value = store.getMessageByUid(uid.toString()))
  const onRecalled = (_operator: string, recalled: Long) => isLongEqual(recalled, uid) && find()
  cvk.eventEmitter.on(EventType.RecallMessage, onRecalled)
  onScopeDispose(() => cvk.eventEmitter.off(EventType.RecallMessage, onRecalled))

  if (find()) return quoted
  cvk.loadRemoteMessage(
    uid,
    ([message]) => (quoted.value = message && store._patchMessage(message)),
    (code) => logAt('error', __AT__, 'load remote message error', uid.toString(), code),
  )
  return quoted
}
