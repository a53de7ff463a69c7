import { session } from '@/base/session'
import { setStorageItem } from '@/base/storage'
import { onLocalServer, pageUrl, preparePage, readUrl, reLaunch, visitPage } from '@/host'
import { checkYouthModeRestriction } from './youthMode'

export const CHAT = '/pages/chat/index'
export const SIGN_IN = '/pages/login/LoginPage'
const TOPIC = '/pages/bar/BarDetail'

/** What the app was opened with, until it has been dealt with. */
let launchAddress = ''

export function launchedWith(address: string) {
  launchAddress = address
}

/**
 * Goes to the first page, after the start and after signing in. A topic that was shared with somebody who isn't
 * signed in waits until they are.
 */
export async function enterApp() {
  const signedIn = !!session.current
  const address = launchAddress
  const topic = sharedTopic(address)
  const url = signedIn ? (topic ?? CHAT) : SIGN_IN
  if (signedIn || !topic) launchAddress = ''
  if (signedIn && topic) setStorageItem('IS_WX_SHARE', true)
  await preparePage(url).catch(() => {})
  await reLaunch(url)
  if (signedIn) void preparePage('/pages/conversation/ConversationPage').catch(() => {})
  if (!topic) await openAddress(address)
}

/** Opens what the user typed, over the page that shows. */
export async function openAddress(address: string) {
  const url = sharedTopic(address) ?? (onLocalServer() ? address : address.split('?')[0]!)
  if (url.startsWith('/pages/')) await visitPage(url).catch(() => {})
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
