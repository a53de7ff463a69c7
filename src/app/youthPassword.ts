import { getStorageItem, setStorageItem } from '@/base/storage'

const hex = (data: Uint8Array) => Array.from(data, (byte) => byte.toString(16).padStart(2, '0')).join('')

async function digest(salt: string, password: string) {
  const salted = new Uint8Array([...bytes(salt), ...new TextEncoder().encode(password)])
  return hex(new Uint8Array(await crypto.subtle.digest('SHA-256', salted)))
}

const bytes = (text: string) => text.match(/../g)!.map((pair) => parseInt(pair, 16))

async function keepPassword(password: string) {
  const salt = hex(crypto.getRandomValues(new Uint8Array(16)))
  setStorageItem('youth_mode_password', `${salt}:${await digest(salt, password)}`)
}

/** The mode is the phone's, whoever signs in; so is the password that ends it. */
export async function startYouthMode(password: string) {
  await keepPassword(password)
  setStorageItem('youth_mode_status', 'enabled')
}

/** Whether the password was right. */
export async function endYouthMode(password: string): Promise<boolean> {
  const stored = getStorageItem('youth_mode_password')
  const [salt, kept] = stored.split(':')
  // Older versions kept the six digits themselves.
  const isRight = kept ? (await digest(salt!, password)) === kept : stored === password
  if (!isRight) return false
  if (!kept) await keepPassword(password)
  setStorageItem('youth_mode_status', 'disabled')
  return true
}
