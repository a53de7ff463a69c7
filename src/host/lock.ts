import { insist } from '@/base/insist'
import { phoneId } from './phone'

/** The phone's database is called the same. */
export const lockName = (phone: string) => `phone-${phone}`
/** A window that is just being reloaded lets go of its phone this soon. */
export const PATIENCE = 1500

/** Takes the phone for this window; false when another window has it. */
export async function takePhone(): Promise<boolean> {
  if (!navigator.locks) return takeWithoutLocks()
  // Chrome begins while the address is still being typed, and gives no locks before the page shows.
  if ('prerendering' in document && document.prerendering) {
    await new Promise((shown) => document.addEventListener('prerenderingchange', shown, { once: true }))
  }
  return new Promise((done) => {
    navigator.locks
      .request(lockName(phoneId()), { signal: AbortSignal.timeout(PATIENCE) }, () => {
        done(true)
        return new Promise(() => {})
      })
      .catch(() => {
        done(false)
        void insist(() => import('./otherPhones')).then(({ waitWhileShown }) => waitWhileShown())
      })
  })
}

/** Browsers keep locks from pages on a plain address in the local network: there the windows ask one another. */
function takeWithoutLocks(): Promise<boolean> {
  const others = new BroadcastChannel(lockName(phoneId()))
  others.postMessage('taken?')
  return new Promise((done) => {
    const free = setTimeout(() => {
      others.onmessage = ({ data }) => data === 'taken?' && others.postMessage('taken')
      done(true)
    }, 200)
    others.onmessage = ({ data }) => {
      if (data !== 'taken') return
      clearTimeout(free)
      done(false)
    }
  })
}
