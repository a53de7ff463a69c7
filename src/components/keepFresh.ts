import { onReturn } from '@/host'
import { onConnected } from './onConnected'

/** Asks the servers now, each time one comes back to the page, and once more when a lost line is back. */
export function keepFresh(load: () => unknown) {
  load()
  onReturn(load)
  onConnected(load)
}
