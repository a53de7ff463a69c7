import { shallowReactive } from 'vue'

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

export const APP = 'Tessaly'
let count = 0
const STAYS = 6000

export function dropNotice(notice: Omit<Notice, 'id'>, stays = STAYS) {
  const id = ++count
  notices.shown = [...notices.shown.slice(-2), { ...notice, id }]
  setTimeout(() => dismissNotice(id), stays)
  return id
}

export function dismissNotice(id?: number) {
  notices.shown = notices.shown.filter((notice) => notice.id !== id)
}

/** Those that the browser shows outside the window, by what they are about. */
export const outside = new Map<string, Notification>()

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

const browser = shallowReactive({ permission: globalThis.Notification?.permission })

/** Whether the browser has yet to let a hidden window show notices. After a refusal only its settings change that. */
export const mustAskForNotices = () => ['default', 'denied'].includes(browser.permission)

/** Has the browser ask the user, and tells whether notices may come. */
export async function askForNotices() {
  browser.permission = await Notification.requestPermission()
  return browser.permission === 'granted'
}

/** The number on the app's icon: on the window's title, and on the icon where the app is installed. */
export function setBadge(count: number) {
  document.title = count > 0 ? `(${count}) Tessaly` : 'Tessaly'
  navigator.setAppBadge?.(count).catch(() => {})
}
