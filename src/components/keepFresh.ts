import { watch } from 'vue'
import { ConnectionStatus } from '@/cvk'
import { onShow } from '@/host'
import { store } from '@/store'

/** Asks the servers each time the page shows, and once more when a lost line is back. */
export function keepFresh(load: () => unknown) {
  onShow(load)
  watch(
    () => store.state.misc.connectionStatus,
    (status) => status === ConnectionStatus.ConnectionStatusConnected && load(),
  )
}
