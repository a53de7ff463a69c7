import { appVersion, appVersionCode } from '@/base/version'
import { phone } from './phone'

export interface SystemInfo {
  platform: 'android' | 'ios'
  osName: 'android' | 'ios'
  deviceType: 'phone' | 'pad'
  osVersion: string
  windowWidth: number
  windowHeight: number
  statusBarHeight: number
  safeAreaBottom: number
  appVersion: string
  appVersionCode: number
}

export function systemInfo(): SystemInfo {
  const screen = globalThis.document?.querySelector<HTMLElement>('.phone-screen')
  const edge = (name: string) => (screen && parseFloat(getComputedStyle(screen).getPropertyValue(name))) || 0
  return {
    platform: phone.platform,
    osName: phone.platform,
    deviceType: 'phone',
    osVersion: phone.platform === 'ios' ? '18.0' : '14',
    windowWidth: screen?.clientWidth ?? 390,
    windowHeight: screen?.clientHeight ?? 844,
    statusBarHeight: edge('--status-bar'),
    safeAreaBottom: edge('--safe-bottom'),
    appVersion,
    appVersionCode,
  }
}
