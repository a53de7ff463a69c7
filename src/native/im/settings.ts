import { insist } from '@/base/insist'
import type { Core } from './core'
import { settingId } from './copy'
import { settingsPlace } from './outbox'
import { SettingScope } from './protocol'

export function settings(core: Core) {
  const { copy } = core
  const value = (scope: number | string, key: string) => copy.settings.get(settingId(scope, key))?.value ?? ''
  const inScope = (scope: number | string) =>
    [...copy.settings.values()].filter((row) => row.scope === String(scope))

  core.on('settings', () => core.raise('onSettingUpdate'))
  core.on('connected', () => {
    const { storage, phone, overHttp } = core.transport
    if (overHttp || !storage.get(settingsPlace(phone, core.me))) return
    void insist(() => import('./http/handOver')).then(({ handOver }) => handOver(core))
  })

  return {
    getUserSetting: value,
    getUserSettings: inScope,
    /** The server hears from which value the new one was made: another phone may have written to a list meanwhile. */
    setUserSetting: (scope: number | string, key: string, given: string, ..._others: unknown[]) =>
      core.ask('setUserSetting', scope, key, given, value(scope, key)),
    isFavGroup: (groupId: string) => value(SettingScope.FavouriteGroup, groupId) === '1',
    getFavUsers: () =>
      inScope(SettingScope.FavouriteUser)
        .filter((row) => row.value === '1')
        .map((row) => row.key),
    isUserReceiptEnabled: () => value(SettingScope.DisableReceipt, '') !== '1',
  }
}
