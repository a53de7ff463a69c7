import { watch } from 'vue'
import { isConnected } from '@/store'

/** Does it again each time a lost line is back: also pictures get another chance then. */
export const onConnected = (again: () => unknown) => watch(isConnected, (is) => is && again())
