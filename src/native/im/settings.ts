import type { Im } from './core'
import { settingId } from './copy'

const FAVOURITE_GROUP = 6
const DISABLE_RECEIPT = 13
const FAVOURITE_USER = 14

export function settings(im: Im) {
  const { copy } = im
  const value = (scope: number | string, key: string) => copy.settings.get(settingId(scope, key))?.value ?? ''
  const inScope = (scope: number | string) =>
    [...copy.settings.values()].filter((row) => row.scope === String(scope))

  im.on('settings', () => im.raise('onSettingUpdate'))

  return {
    getUserSetting: value,
    getUserSettings: inScope,
    isFavGroup: (groupId: string) => value(FAVOURITE_GROUP, groupId) === '1',
    getFavUsers: () =>
      inScope(FAVOURITE_USER)
        .filter((row) => row.value === '1')
        .map((row) => row.key),
    isUserReceiptEnabled: () => value(DISABLE_RECEIPT, '') !== '1',
  }
}
