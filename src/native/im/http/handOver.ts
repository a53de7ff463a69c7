import { logAt } from '@/base/log'
import { settingId } from '../copy'
import type { Core } from '../core'
import { phoneSettings } from './phoneSettings'

/** The server gets what was set while this phone had no IM module, but for what another phone has set since. */
export async function handOver(core: Core) {
  const { storage, phone } = core.transport
  const own = phoneSettings(core.me, storage, phone)
  // Another phone may have added to a list since.
  own.over([...core.copy.settings.values()], core.newest!)
  try {
    for (const { scope, key, value, v } of own.all()) {
      const known = core.copy.settings.get(settingId(scope, key))
      if (v > (known?.v ?? 0)) await core.ask('setUserSetting', scope, key, value)
    }
    own.forget()
  } catch (error) {
    logAt('warn', __AT__, 'settings of this phone still wait', error)
  }
}
