import { watch } from 'vue'
import { ConnectionStatus } from '@/cvk'
import { network } from '@/host'
import { store } from '@/store'

const isConnected = () =>
  network.online && store.state.misc.connectionStatus === ConnectionStatus.ConnectionStatusConnected

/** Does it again each time a lost line is back: also pictures get another chance then. */
export const onConnected = (again: () => unknown) => watch(isConnected, (is) => is && again())
