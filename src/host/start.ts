import { watch } from 'vue'
import { Config } from '@/base/config'
import { logAt } from '@/base/log'
import { installPlatformStore } from '@/base/platformStore'
import { watchAppLife } from './appLife'
import { watchKeyboard } from './keyboard'
import { takePhone } from './lock'
import { watchNetwork } from './network'
import { onLocalServer, phone, rememberPhone } from './phone'
import { receiveSms } from './sms'
import { openStorage } from './storage'
import { systemInfo } from './system'

/** Switches the phone on: after it, the app finds all that it has stored. False when another window has the phone. */
export async function startPhone(): Promise<boolean> {
  if (!(await takePhone())) return false
  rememberPhone()
  watch(
    () => phone.platform,
    () => Config.installDevice(systemInfo),
    { immediate: true, flush: 'sync' },
  )
  watchAppLife()
  watchKeyboard()
  watchNetwork()
  if (onLocalServer()) receiveSms()
  try {
    installPlatformStore(await openStorage())
  } catch (error) {
    logAt('error', __AT__, '手机存储打不开，这次的数据不会保留:', error)
  }
  return true
}
