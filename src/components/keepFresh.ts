import { onShow, thisPage } from '@/host'
import { onConnected } from './onConnected'

/**
 * Asks the servers each time the page shows, and once more when a lost line is back. What is only drawn once the page
 * has shown asks at once.
 */
export function keepFresh(load: () => unknown) {
  if (thisPage().shown) load()
  onShow(load)
  onConnected(load)
}
