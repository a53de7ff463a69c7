import { onShow } from '@/host'
import { onConnected } from './onConnected'

/** Asks the servers each time the page shows, and once more when a lost line is back. */
export function keepFresh(load: () => unknown) {
  onShow(load)
  onConnected(load)
}
