import { APP, dropNotice, notices, outside } from './notices'
import { permissions } from './permissions'

interface Wishes {
  /** over the app */
  banner?: boolean
  /** while the window can't be seen */
  systemNotice?: boolean
  /** It takes the place of an earlier one about the same: a phone that was away may hear of hundreds in one go. */
  about?: string
  onTap?: () => void
}

/** Where the next notice goes: to the computer, or into the window. */
export const goesOutside = () => document.hidden && globalThis.Notification?.permission === 'granted'

/** With the user's permission: in the browser's own way while the window can't be seen, else as a banner. */
export function notifySystem(
  title: string,
  text: string,
  { banner = true, systemNotice = true, about, onTap }: Wishes = {},
) {
  if (permissions.state('POST_NOTIFICATIONS') !== 'granted') return
  if (document.hidden && !systemNotice) return
  if (goesOutside()) {
    const notification = new Notification(title, {
      body: text,
      ...(about && { tag: about, renotify: true }),
    })
    const key = about ?? title
    outside.set(key, notification)
    notification.onclose = () => outside.get(key) === notification && outside.delete(key)
    notification.onclick = () => {
      focus()
      onTap?.()
    }
  } else if (banner) {
    // Several would lie over half of what the user is reading.
    notices.shown = notices.shown.filter(({ from }) => from !== APP)
    dropNotice({ from: APP, title, text, about, onTap })
  }
}

/** Whether a notice about this is still there. */
export const isTold = (about: string) =>
  outside.has(about) || notices.shown.some((notice) => notice.about === about)
