import { watch } from 'vue'
import { Config } from '@/base/config'
import { insist } from '@/base/insist'
import { logAt } from '@/base/log'
import { installPlatformStore } from '@/base/platformStore'
import { watchAppLife } from './appLife'
import { closeDatabase, openDatabase } from './database'
import { toast } from './dialogs'
import { watchKeyboard } from './keyboard'
import { takePhone } from './lock'
import { watchNetwork } from './network'
import { onLocalServer, phone, phoneId, rememberPhone } from './phone'
import { showOnlyKnownSources } from './pictureSources'
import { openStorage } from './storage'
import { systemInfo } from './system'

/**
 * Switches the phone on: after it, the app finds all that it has stored. Else it answers why not: another window has the
 * phone, the browser keeps nothing for this site, or it is too old.
 */
async function startPhone(): Promise<'on' | 'taken' | 'forgetful' | 'old'> {
  if (!isNewEnough()) return 'old'
  if (!mayStore()) return 'forgetful'
  if (phoneId() === 'new') {
    const { becomeNewPhone } = await insist(() => import('./otherPhones'))
    await becomeNewPhone()
    // The page is on its way to that phone.
    await new Promise(() => {})
  }
  openDatabase()
  if (!(await takePhone())) {
    closeDatabase()
    return 'taken'
  }
  rememberPhone()
  watch(
    () => phone.platform,
    () => Config.installDevice(systemInfo),
    { immediate: true, flush: 'sync' },
  )
  showOnlyKnownSources()
  watchAppLife()
  watchKeyboard()
  void insist(() => import('./keys')).then(({ watchKeys }) => watchKeys())
  watchNetwork()
  if (onLocalServer()) void insist(() => import('./sms')).then(({ receiveSms }) => receiveSms())
  try {
    installPlatformStore(await openStorage())
    // Else browsers may delete it when the disk is full, or after a week. Firefox alone would ask the user.
    if (!('mozInnerScreenX' in globalThis)) void navigator.storage?.persist?.()
  } catch (error) {
    logAt('error', __AT__, '手机存储打不开，这次的数据不会保留:', error)
    toast('浏览器不让保存数据，刷新后需要重新登录', { duration: 6000 })
  }
  return 'on'
}

/** What came last of all that the app can't do without. The README names the versions that have it. */
const isNewEnough = () => 'any' in AbortSignal && 'Segmenter' in Intl && 'canParse' in URL

function mayStore() {
  try {
    return !!localStorage
  } catch {
    return false
  }
}

/** Begins before the rest of the app has run: the browser finds the phone and its database meanwhile. */
export const phoneStarted = startPhone()
