import { reactive } from 'vue'
import { confirm } from './dialogs'
import { type Grant, phone } from './phone'

const names: Record<string, string> = {
  CAMERA: '使用相机',
  RECORD_AUDIO: '录制音频',
  ACCESS_FINE_LOCATION: '获取位置',
  READ_CONTACTS: '读取通讯录',
  READ_MEDIA_IMAGES: '访问照片',
  READ_MEDIA_VIDEO: '访问视频',
  READ_EXTERNAL_STORAGE: '读取存储',
  WRITE_EXTERNAL_STORAGE: '保存到相册',
  POST_NOTIFICATIONS: '发送通知',
}

interface PermissionAnswer {
  granted: string[]
  /** refused this time */
  deniedPresent: string[]
  /** refused for good: only the system's settings can change it */
  deniedAlways: string[]
}

/** The system's settings, where the phone plays them. */
export const systemSettings = reactive({ open: false })

const short = (name: string) => name.replace('android.permission.', '')

/** What has no words for the user is granted when the app is installed. */
const get = (name: string): Grant =>
  phone.permissions[short(name)] ?? (short(name) in names ? 'unasked' : 'granted')

export const permissions = {
  /** What the phone can be asked for, with words for the user. */
  names,
  state: get,

  /** Asks as a phone does: once granted or refused for good, without a question; a second refusal is for good. */
  async ask(name: string): Promise<PermissionAnswer> {
    const before = get(name)
    if (before === 'unasked' || before === 'denied') {
      const yes = await confirm({
        title: `允许“Tessaly”${names[short(name)]}吗？`,
        content: before === 'denied' ? '再次拒绝后，只能在系统设置中开启。' : '由这部模拟手机的系统询问。',
        confirmText: '允许',
        cancelText: '拒绝',
        bySystem: true,
      })
      phone.permissions[short(name)] = yes ? 'granted' : before === 'denied' ? 'never' : 'denied'
    }
    const now = get(name)
    return {
      granted: now === 'granted' ? [name] : [],
      deniedPresent: now === 'denied' ? [name] : [],
      deniedAlways: now === 'never' ? [name] : [],
    }
  },

  openSettings() {
    systemSettings.open = true
  },
}
