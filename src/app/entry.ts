import { session } from '@/base/session'
import { setStorageItem } from '@/base/storage'
import { onLocalServer, pageUrl, preparePage, readUrl, reLaunch, toast, visitPage } from '@/host'
import { CHAT_LIST, routes, SIGN_IN, tabs } from './routes'
import { followSharedLink } from './sharedLink'
import { checkYouthModeRestriction } from './youthMode'

declare global {
  interface StorageItems {
    /** the app began with a shared link: the way back leads to the chats */
    IS_WX_SHARE: boolean
  }
  interface PageQueries {
    '/pages/bar/BarDetail': { topicId: string; from?: string; showComment?: string }
  }
}

const TOPIC = '/pages/bar/BarDetail'

/** The tabs show one's own world: whoever hasn't signed in finds the sign-in page in their place. */
const isOpen = (url: string) =>
  !!session.current || !tabs.some(({ pagePath }) => url.startsWith(`/${pagePath}`))

/** Where the links lead that people pass on. Each shows what only somebody who has signed in can read. */
const passedOn = [
  TOPIC,
  '/pages/bar/BarHome',
  '/pages/article/ArticleDetail',
  '/pages/sight/SightsDetail',
  '/pages/card/CardDetails',
  '/pages/activity/ActivityDetailPage',
]
/** In a running call microphone and camera are on: nobody gets there by another's link. */
const inCalls = ['/pages/voip/Single', '/pages/voip/Multi', '/pages/voip/conference/ConferencePage']
const mustWait = (url: string) => !isOpen(url) || (!session.current && passedOn.includes(url.split('?')[0]!))

/** Stands before every navigation; what it answers is why the page stays closed. */
export function guardSignedOut(url: string): string {
  if (isOpen(url)) return ''
  toast('请先登录')
  return '登录后才能打开该页面'
}

/** The address that the app was opened with, as long as nobody is signed in who could see its page. */
let launchAddress = ''
export const launchedWith = (address: string) => void (launchAddress = address)

/** Goes to the first page, after the start and after signing in. */
export async function enterApp() {
  const who = session.current
  const topic = who && sharedTopic(launchAddress)
  const url = who ? (topic ?? CHAT_LIST) : SIGN_IN
  if (topic) {
    launchAddress = ''
    setStorageItem('IS_WX_SHARE', true)
  }
  await preparePage(url).catch(() => {})
  // Whoever was signed off meanwhile has the sign-in page before them already.
  if (session.current !== who) return
  await reLaunch(url).catch(() => {})
  await openAddress(launchAddress)
  if (who) await followSharedLink()
}

/** Opens what the user typed, over the page that shows; what needs a sign-in waits for it. */
export async function openAddress(address: string) {
  const url = sharedTopic(address) ?? (onLocalServer() ? address : address.split('?')[0]!)
  launchAddress = mustWait(url) ? address : ''
  if (launchAddress) return toast('请先登录')
  // The app finds its own way to the sign-in page.
  if (!url || url === '/' || url === SIGN_IN) return
  const page = url.split('?')[0]!
  if (!routes.some(({ path }) => page === `/${path}`)) return toast('没有这个页面')
  if (inCalls.includes(page)) return toast('通话不能从链接打开')
  await visitPage(url).catch(() => {})
}

/** The address of a shared topic, with nothing in it but what belongs there; undefined for any other link. */
export function sharedTopic(address: string): string | undefined {
  const link = decoded(address).replace(/topicId=topicId=(?=\d)/, 'topicId=')
  if (!link.startsWith(`${TOPIC}?`)) return
  const { topicId, from, showComment } = readUrl(link).query
  const url = pageUrl(TOPIC, { topicId, from, showComment })
  return topicId && checkYouthModeRestriction(url) ? url : undefined
}

/** Links come encoded once or more, as the apps that they passed through liked it. */
function decoded(link: string): string {
  try {
    const once = decodeURIComponent(link)
    return once === link ? link : decoded(once)
  } catch {
    return ''
  }
}
