import { phoneId } from './phone'

const lockName = (phone: string) => `phone-${phone}`
/** A window that is just being reloaded lets go of its phone this soon. */
const PATIENCE = 1500

/** Takes the phone for this window; false when another window has it. */
export function takePhone(): Promise<boolean> {
  if (!navigator.locks) return takeWithoutLocks()
  return new Promise((done) => {
    navigator.locks
      .request(lockName(phoneId()), { signal: AbortSignal.timeout(PATIENCE) }, () => {
        done(true)
        return new Promise(() => {})
      })
      .catch(() => {
        done(false)
        void waitForPhone()
      })
  })
}

/** Once the other window is closed, and not just reloaded, this one takes its place. */
async function waitForPhone() {
  await navigator.locks.request(lockName(phoneId()), () => {})
  await new Promise((later) => setTimeout(later, PATIENCE))
  const { held } = await navigator.locks.query()
  if (held?.some(({ name }) => name === lockName(phoneId()))) return waitForPhone()
  location.reload()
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

/** Opens the first phone that no window has. */
export async function openAnotherPhone(target = '_blank') {
  const held = (await navigator.locks?.query())?.held?.map((lock) => lock.name) ?? [lockName(phoneId())]
  const next = [...'abcdefghijklmnopqrstuvwxyz'].find((phone) => !held.includes(lockName(phone))) ?? 'z2'
  open(`${location.pathname}?phone=${next}`, target)
}
