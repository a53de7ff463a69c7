import { watch } from 'vue'
import { ConnectionStatus } from '@/cvk'
import { network } from '@/host'
import { store } from '@/store'

const isConnected = () =>
  network.online && store.state.misc.connectionStatus === ConnectionStatus.ConnectionStatusConnected

/** Without a network no picture comes: each gets another chance with it. */
export const onConnected = (again: () => unknown) => watch(isConnected, (is) => is && again())
