import { watch } from 'vue'
import { appEvents, setTabBadge } from '@/host'
import { notificationUtils } from '@/services/notificationUtils'
import { momentNotices } from '@/store/momentNotices'
import { conversationState } from '@/store/state'

const CHAT_TAB = 1
const MOMENTS_TAB = 3

/** Muted conversations call for nobody. */
const unread = () =>
  conversationState.conversationInfoList.reduce(
    (sum, { isSilent, _unread }) => sum + (isSilent ? 0 : _unread),
    0,
  )

/** The tab and the app's icon tell how much is unread, wherever the user is in the app. */
watch(unread, (count) => {
  setTabBadge(CHAT_TAB, count ? String(count) : '')
  notificationUtils.setBadgeNumber(count)
})
appEvents.on('notification_settings_changed', () => notificationUtils.setBadgeNumber(unread()))

watch(
  () => momentNotices.list.length,
  (count) => setTabBadge(MOMENTS_TAB, count ? String(count) : ''),
)
