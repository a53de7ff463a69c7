import { watch } from 'vue'
import { ConnectionStatus } from '@/cvk'
import { store } from '@/store'

/** Without a network no picture comes: each gets another chance with it. */
export const onConnected = (again: () => void) =>
  watch(
    () => store.state.misc.connectionStatus,
    (status) => status === ConnectionStatus.ConnectionStatusConnected && again(),
  )
