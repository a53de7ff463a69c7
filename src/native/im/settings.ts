import type { Im } from './core'
import { settingId } from './copy'
import { SettingScope } from './protocol'

export function settings(im: Im) {
  const { copy } = im
  const value = (scope: number | string, key: string) => copy.settings.get(settingId(scope, key))?.value ?? ''
  const inScope = (scope: number | string) =>
    [...copy.settings.values()].filter((row) => row.scope === String(scope))

  im.on('settings', () => im.raise('onSettingUpdate'))

  return {
    getUserSetting: value,
    getUserSettings: inScope,
    isFavGroup: (groupId: string) => value(SettingScope.FavouriteGroup, groupId) === '1',
    getFavUsers: () =>
      inScope(SettingScope.FavouriteUser)
        .filter((row) => row.value === '1')
        .map((row) => row.key),
    isUserReceiptEnabled: () => value(SettingScope.DisableReceipt, '') !== '1',
  }
}
