import { appVisible } from './appLife'
import { lockName, PATIENCE } from './lock'
import { phoneId } from './phone'

/** Browsers put hidden windows to sleep: one that was given the phone then would keep it from all others. */
export function waitWhileShown() {
  const hidden = new AbortController()
  if (appVisible()) waitForPhone(hidden.signal).catch(() => {})
  const turn = () => {
    hidden.abort()
    waitWhileShown()
  }
  document.addEventListener('visibilitychange', turn, { once: true })
}

/** Once the other window is closed, and not just reloaded, this one takes its place. */
async function waitForPhone(signal: AbortSignal): Promise<void> {
  await navigator.locks.request(lockName(phoneId()), { signal }, () => {})
  await new Promise((later) => setTimeout(later, PATIENCE))
  const { held } = await navigator.locks.query()
  signal.throwIfAborted()
  if (held?.some(({ name }) => name === lockName(phoneId()))) return waitForPhone(signal)
  location.reload()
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
