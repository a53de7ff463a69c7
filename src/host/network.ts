import { reactive, watch } from 'vue'
import { onLocalServer } from './phone'

const state = reactive({ online: globalThis.navigator?.onLine ?? true })

export const network = {
  /** To a server on the same machine there is always a way: whether it answers, only the line to it tells. */
  get online() {
    return onLocalServer() || state.online
  },
  /** It is there again. */
  onReturn(listener: () => void) {
    watch(
      () => state.online,
      (online) => online && listener(),
      { flush: 'sync' },
    )
  },
}

export function watchNetwork() {
  addEventListener('online', () => (state.online = true))
  addEventListener('offline', () => (state.online = false))
}
