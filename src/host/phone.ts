import { reactive, watch } from 'vue'
import { Config } from '@/base/config'

export type Grant = 'unasked' | 'granted' | 'denied' | 'never'

export interface Position {
  latitude: number
  longitude: number
  name: string
}

/** What belongs to the phone and not to the app on it: it stays when the app clears its storage. */
interface PhoneSettings {
  platform: 'android' | 'ios'
  position: Position
  permissions: Record<string, Grant>
  pushId: string
  /** Without it the IM works over plain requests, from the app's next start on. */
  hasImModule: boolean
  /** the number of the SIM card, empty without one, and whether its carrier answers */
  sim: { number: string; answers: boolean }
}

/** Which of the phones on this machine the window is: "a" unless the address says another. */
export function phoneId(): string {
  const named = new URLSearchParams(globalThis.location?.search).get('phone') ?? ''
  return /^[\w-]{1,20}$/.test(named) ? named : 'a'
}

/** True while the server behind the app plays the real ones. */
export const onLocalServer = () => Config.APP_SERVER === globalThis.location?.origin

export const phone: PhoneSettings = reactive({
  platform: 'android',
  position: { latitude: 39.9087, longitude: 116.3975, name: '北京市东城区' },
  permissions: {},
  pushId: '',
  hasImModule: true,
  sim: { number: '', answers: true },
})

let startedWithImModule = true

/** What the panel changes counts from the next start on. */
export const hasImModule = () => startedWithImModule

/** What the user hears of something that only the IM module can do. */
export const notHere = (what: string) => `这部手机不能${what}\n请换一部手机操作`

const place = () => `phone:${phoneId()}`

/** Takes up the settings of the last time and keeps every change. */
export function rememberPhone() {
  try {
    Object.assign(phone, JSON.parse(localStorage.getItem(place()) ?? '{}'))
  } catch {
    localStorage.removeItem(place())
  }
  phone.pushId ||= randomId()
  startedWithImModule = phone.hasImModule
  watch(phone, () => localStorage.setItem(place(), JSON.stringify(phone)), { immediate: true, flush: 'sync' })
}

/** Also where the browser keeps `crypto.randomUUID` back, as on a plain address in the local network. */
function randomId() {
  return Array.from(crypto.getRandomValues(new Uint8Array(16)), (n) => n.toString(16).padStart(2, '0')).join(
    '',
  )
}

/** The push service's name for this phone. */
export async function pushClientId(): Promise<string> {
  return phone.pushId
}
