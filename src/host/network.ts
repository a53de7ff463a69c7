import { reactive, watch } from 'vue'

const state = reactive({ online: globalThis.navigator?.onLine ?? true })

export const network = {
  get online() {
    return state.online
  },
  /** Returns what ends the listening. */
  onChange(listener: (online: boolean) => void): () => void {
    return watch(() => state.online, listener, { flush: 'sync' })
  },
}

export function watchNetwork() {
  addEventListener('online', () => (state.online = true))
  addEventListener('offline', () => (state.online = false))
}
