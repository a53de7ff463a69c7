import { shallowReactive } from 'vue'
import { permissions } from './permissions'

export interface Notice {
  id: number
  /** who speaks: the app, or the phone's own SMS */
  from: string
  title: string
  text: string
  about?: string
  onTap?: () => void
}

/** The banners that drop in at the top of the phone. */
export const notices = shallowReactive({ shown: [] as Notice[] })

const APP = 'Tessaly'
let count = 0
const STAYS = 6000

export function dropNotice(notice: Omit<Notice, 'id'>) {
  const id = ++count
  notices.shown = [...notices.shown.slice(-2), { ...notice, id }]
  setTimeout(() => dismissNotice(id), STAYS)
  return id
}

export function dismissNotice(id?: number) {
  notices.shown = notices.shown.filter((notice) => notice.id !== id)
}

/** Those that the browser shows outside the window, by what they are about. */
const outside = new Map<string, Notification>()

/** Takes back what the app has told: all of it, or what was about certain things. */
export function dismissAppNotices(isMeant: (about?: string) => unknown = () => true) {
  const left = notices.shown.filter((notice) => notice.from !== APP || !isMeant(notice.about))
  if (left.length < notices.shown.length) notices.shown = left
  for (const [key, notification] of outside) {
    if (!isMeant(key)) continue
    notification.close()
    outside.delete(key)
  }
}

/** Whether a notice about this is still there. */
export const isTold = (about: string) =>
  outside.has(about) || notices.shown.some((notice) => notice.about === about)

const browser = shallowReactive({ permission: globalThis.Notification?.permission })

/** Whether the browser has yet to let a hidden window show notices. After a refusal only its settings change that. */
export const mustAskForNotices = () => ['default', 'denied'].includes(browser.permission)

/** Has the browser ask the user, and tells whether notices may come. */
export async function askForNotices() {
  browser.permission = await Notification.requestPermission()
  return browser.permission === 'granted'
}

interface Wishes {
  /** over the app */
  banner?: boolean
  /** while the window can't be seen */
  systemNotice?: boolean
  /** It takes the place of an earlier one about the same: a phone that was away may hear of hundreds in one go. */
  about?: string
  onTap?: () => void
}

/** With the user's permission: in the browser's own way while the window can't be seen, else as a banner. */
export function notifySystem(
  title: string,
  text: string,
  { banner = true, systemNotice = true, about, onTap }: Wishes = {},
) {
  if (permissions.state('POST_NOTIFICATIONS') !== 'granted') return
  if (document.hidden && !systemNotice) return
  if (document.hidden && globalThis.Notification?.permission === 'granted') {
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

/** The number on the app's icon: on the window's title, and on the icon where the app is installed. */
export function setBadge(count: number) {
  document.title = count > 0 ? `(${count}) Tessaly` : 'Tessaly'
  navigator.setAppBadge?.(count).catch(() => {})
}
