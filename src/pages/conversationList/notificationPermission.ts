import { getStorageItem, removeStorageItem, setStorageItem } from '@/base/storage'
import { notificationUtils } from '@/services/notificationUtils'
import { askPermission } from '@/services/askPermission'

const REJECTED = 'hasUserRejectedNotification'

declare global {
  interface StorageItems {
    [REJECTED]: boolean
  }
}

const title = '通知权限使用说明'
const text = '开启通知权限后，你将收到新消息提醒、好友请求等重要通知，不会错过任何重要信息。'
const refused = '通知权限未获得，无法接收新消息提醒，请前往设置中打开'

let asking = false

/** Asks once whether the phone may show notifications; after a refusal only the settings can change it. */
export async function checkNotificationPermission() {
  if (notificationUtils.checkNotificationPermission()) return removeStorageItem(REJECTED)
  if (asking || getStorageItem(REJECTED)) return
  asking = true
  setStorageItem(REJECTED, !(await askPermission('POST_NOTIFICATIONS', title, text, refused)))
  asking = false
}
