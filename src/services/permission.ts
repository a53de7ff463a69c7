import { logAt } from '@/base/log'
import { permissions, systemInfo } from '@/host'

/** 1 granted, 0 refused, -1 refused for good */
type PermissionCode = 1 | 0 | -1

const iosNames: Record<string, string> = {
  camera: 'CAMERA',
  record: 'RECORD_AUDIO',
  photoLibrary: 'READ_MEDIA_IMAGES',
  location: 'ACCESS_FINE_LOCATION',
  contact: 'READ_CONTACTS',
  push: 'POST_NOTIFICATIONS',
}

/** Several permissions at once, as calls need them. */
export const permission = {
  get isIOS() {
    return systemInfo().platform === 'ios'
  },

  /** iOS asks by itself at the first use, so what isn't decided yet counts as given. */
  async requestIOS(names: string[]): Promise<PermissionCode> {
    const states = names.map((name) => permissions.state(iosNames[name] ?? name))
    const refused = states.find((state) => state === 'denied' || state === 'never')
    return refused ? (refused === 'never' ? -1 : 0) : 1
  },

  /** The worst answer counts. */
  async requestAndroid(names: string[]): Promise<PermissionCode | { code: number; message: string }> {
    let worst: PermissionCode = 1
    try {
      for (const name of names) {
        const { deniedPresent, deniedAlways } = await permissions.ask(name)
        if (deniedAlways.length) worst = -1
        else if (deniedPresent.length && worst === 1) worst = 0
      }
      return worst
    } catch (error) {
      logAt('error', __AT__, '权限请求失败:', names, error)
      return { code: -2, message: String(error) }
    }
  },

  gotoAppSetting: () => permissions.openSettings(),
}
