import { phoneId } from './phone'

/** The phone's database is called the same. */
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

const phones = [...'abcdefghijklmnopqrstuvwxyz']

/** Opens the first phone that no window has, with what else this window was opened for. */
export async function openAnotherPhone(target = '_blank') {
  const free = await freePhones()
  open(addressOf(free[0]), target)
}

/** An invitation asks for a phone that is nobody's yet: "new" in the address stands for the first such one. */
export async function becomeNewPhone() {
  const used = (await indexedDB.databases?.())?.map(({ name }) => name) ?? []
  const free = await freePhones()
  location.replace(addressOf(free.find((phone) => !used.includes(lockName(phone))) ?? free[0]))
}

async function freePhones() {
  const held = (await navigator.locks?.query())?.held?.map((lock) => lock.name) ?? [lockName(phoneId())]
  return phones.filter((phone) => !held.includes(lockName(phone)))
}

function addressOf(phone = 'z2') {
  const query = new URLSearchParams(location.search)
  query.set('phone', phone)
  return `${location.pathname}?${query}`
}
