import { confirm, toast } from '../dialogs'
import { permissions } from '../permissions'
import { systemInfo } from '../system'

const things = {
  album: { title: '存储权限问题', where: '相册', named: (kind: string) => albumPermission(kind) },
  camera: { title: '相机权限已被禁用', where: '相机', named: () => 'CAMERA' },
  microphone: { title: '麦克风权限已被禁用', where: '麦克风', named: () => 'RECORD_AUDIO' },
  position: { title: '定位权限已被禁用', where: '位置信息', named: () => 'ACCESS_FINE_LOCATION' },
}

/** The right to look into the album: one for each kind since Android 13. */
export function albumPermission(kind: string) {
  if (parseInt(systemInfo().osVersion) < 13) return 'READ_EXTERNAL_STORAGE'
  return kind === 'video' ? 'READ_MEDIA_VIDEO' : 'READ_MEDIA_IMAGES'
}

/** Asks for what the app needs. After a refusal the user hears why nothing happens, and where to change it. */
export async function allowed(thing: keyof typeof things, kind = ''): Promise<boolean> {
  const { title, where, named } = things[thing]
  const { granted, deniedAlways } = await permissions.ask(named(kind))
  if (granted.length) return true
  if (!deniedAlways.length) toast(`无法访问${where}，请在系统设置中授权`, { duration: 3000 })
  else if (
    await confirm({ title, content: `无法访问您的${where}，请在设置中开启权限`, confirmText: '去设置' })
  ) {
    permissions.openSettings()
  }
  return false
}
