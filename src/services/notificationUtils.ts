import { logAt } from '@/base/log'
import { platformStore } from '@/base/platformStore'
import { session } from '@/base/session'
import { appEvents, permissions, playSound, setBadge, vibrate } from '@/host'

declare global {
  interface AppEvents {
    notification_settings_changed: []
  }
}

/** What the user chose on the notification settings page; it belongs to the phone, not to an account. */
export interface NotificationSettings {
  receiveNotifications: boolean
  sound: boolean
  vibrate: boolean
  banner: boolean
  badge: boolean
  systemNotice: boolean
}

const everything: NotificationSettings = {
  receiveNotifications: true,
  sound: true,
  vibrate: true,
  banner: true,
  badge: true,
  systemNotice: true,
}

function loadSettings(): NotificationSettings {
  const stored = platformStore.get('notification_settings')
  if (!stored) return { ...everything }
  try {
    return JSON.parse(stored as string)
  } catch (error) {
    logAt('error', __AT__, '加载通知设置失败:', error)
    return { ...everything }
  }
}

let settings = everything

const BURST = 3000
let lastRung = -Infinity

/** The cues that tell the user of something, as far as the settings allow them. */
export const notificationUtils = {
  refreshSettings() {
    settings = loadSettings()
  },

  getSettings: () => ({ ...settings }),

  /** What the user chooses holds from this moment. */
  saveSettings(chosen: NotificationSettings) {
    platformStore.set('notification_settings', JSON.stringify(chosen))
    appEvents.emit('notification_settings_changed')
  },

  playNotificationSound(path = '/static/audios/get_msg_notice.mp3') {
    if (settings.receiveNotifications && settings.sound) playSound(path)
  },

  executeVibrate(kind: 'short' | 'long' = 'short') {
    if (settings.receiveNotifications && settings.vibrate) vibrate(kind)
  },

  /** Several that come together are one to the ear. */
  playNewMessageNotification() {
    const now = performance.now()
    if (now - lastRung < BURST) return
    lastRung = now
    this.playNotificationSound()
    this.executeVibrate()
  },

  playIncomingCallNotification() {
    this.playNotificationSound('/static/audios/incoming_call_ring.mp3')
    this.executeVibrate('long')
  },

  playMessageSentNotification() {
    this.playNotificationSound('/static/audios/audido_msg_send_success.mp3')
  },

  playGiftNotification() {
    this.playNotificationSound('/static/audios/gift.mp3')
    this.executeVibrate()
  },

  setBadgeNumber(count: number) {
    setBadge(settings.receiveNotifications && settings.badge ? count : 0)
  },

  checkNotificationPermission: () => permissions.state('POST_NOTIFICATIONS') === 'granted',
}

appEvents.on('notification_settings_changed', () => notificationUtils.refreshSettings())
// Signing out has cleared them, and after a start they can be read from now on.
session.attach({ begin: notificationUtils.refreshSettings })
