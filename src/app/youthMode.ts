import { getStorageItem } from '@/base/storage'
import { toast } from '@/host'
import { logAt } from '@/base/log'

/** What stays open in youth mode: addresses that begin so. */
const allowed = [
  '/pages/chat/index',
  '/pages/conversationList/',
  '/pages/me/',
  '/pages/SplashPage',
  '/pages/login/',
  '/pages/settings/YouthMode',
  '/pages/settings/Settings',
  '/pages/conversation/ConversationPage',
  '/pages/contact/UserDetailPage',
  '/pages/conversation/message/',
  '/pages/misc/WebViewPage',
  '/pages/misc/PreviewVideoPage',
]
/** Who was in a call before finds back to it. */
const running = /^\/pages\/voip\/\S+\?session=/

export const isYouthMode = () => getStorageItem('youth_mode_status') === 'enabled'

export function checkYouthModeRestriction(url: string): boolean {
  return !isYouthMode() || running.test(url) || allowed.some((start) => url.startsWith(start))
}

/** Stands before every navigation but going back; what it answers is why the page stays closed. */
export function guardNavigation(url: string): string {
  if (checkYouthModeRestriction(url)) return ''
  logAt('warn', __AT__, '青少年模式下不允许访问:', url.split('?')[0])
  toast('青少年模式下不可用')
  return '青少年模式下不允许访问该页面'
}
