import { confirm, toast } from '../dialogs'
import { permissions } from '../permissions'
import { systemInfo } from '../system'

/** What the user reads after a refusal, and after one for good. */
const things = {
  album: {
    refused: '无法访问相册，请在系统设置中授权',
    title: '存储权限问题',
    closed: '无法访问您的相册，请在设置中开启存储权限',
    named: (kind: string) => albumPermission(kind),
  },
  camera: {
    refused: '无法使用相机，请在系统设置中授权',
    title: '相机权限已被禁用',
    closed: '请前往系统设置中手动开启相机权限',
    named: () => 'CAMERA',
  },
  position: {
    refused: '无法获取位置',
    title: '定位权限已被禁用',
    closed: '请前往系统设置中手动开启定位权限',
    named: () => 'ACCESS_FINE_LOCATION',
  },
}

/** The right to look into the album: one for each kind since Android 13. */
export function albumPermission(kind: string) {
  if (parseInt(systemInfo().osVersion) < 13) return 'READ_EXTERNAL_STORAGE'
  return kind === 'video' ? 'READ_MEDIA_VIDEO' : 'READ_MEDIA_IMAGES'
}

/** Asks for what the app needs. After a refusal the user hears why nothing happens, and where to change it. */
export async function allowed(thing: keyof typeof things, kind = ''): Promise<boolean> {
  const { refused, title, closed, named } = things[thing]
  const { granted, deniedAlways } = await permissions.ask(named(kind))
  if (granted.length) return true
  if (!deniedAlways.length) toast(refused, { duration: 3000 })
  else if (await confirm({ title, content: closed, confirmText: '去设置' })) permissions.openSettings()
  return false
}
