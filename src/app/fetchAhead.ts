import { watch } from 'vue'
import { fetchMedia, pagesArrived, preparePage } from '@/host'
import { isConnected } from '@/store'
import { fetchEmojiFont } from './emojiFont'
import { CHAT_PAGE, PICK_ONE, SIGN_IN, tabs } from './routes'

const pictures = [
  ...tabs.flatMap(({ iconPath, selectedIconPath }) => [iconPath, selectedIconPath]),
  '/static/image/icon/xdpy.png',
  '/static/image/icon/hyfz.png',
  '/static/image/chat/lefttyy.png',
  '/static/image/chat/lightyy.png',
  '/static/image/icon/wdqz.png',
]

/** The browser forgets pictures that nobody holds. */
const held: HTMLImageElement[] = []

/** Gets what is soon wanted, the likeliest first, so that it opens at once and is there when the network has gone. */
export function fetchAhead() {
  const pages = [
    '/pages/contact/ContactListPage',
    '/pages/contact/UserDetailPage',
    '/pages/conversation/GroupConversationManagePage',
    ...tabs.map(({ pagePath }) => `/${pagePath}`),
    '/pages/pick/PickUserPage',
    PICK_ONE,
    SIGN_IN,
    '/pages/conversation/message/forward/ForwardMessagePage',
    '/pages/search/SearchPortalPage',
  ]
  const hold = async () => held.push(...pictures.map((src) => Object.assign(new Image(), { src })))
  const prepare = (page: string) => () => preparePage(page)
  return fetchNext(prepare(CHAT_PAGE), fetchEmojiFont, ...pages.map(prepare), fetchMedia, hold)
}

type Fetch = () => Promise<unknown>
const waiting: Fetch[] = []
let isFetching = false

/**
 * Gets these before all that waits already. One comes after the other, and none before a page that somebody has opened:
 * on a slow line that would wait behind them.
 */
export async function fetchNext(...wanted: Fetch[]) {
  waiting.unshift(...wanted)
  if (isFetching) return
  isFetching = true
  for (let fetch = waiting.shift(); fetch; fetch = waiting.shift()) {
    await whenFree()
    await fetch().catch(() => again(fetch!))
  }
  isFetching = false
}

/** Browsers remember scripts that didn't come, so nothing is asked for without a line. */
async function whenFree() {
  if (!isConnected()) await new Promise((done) => watch(isConnected, done, { once: true }))
  await pagesArrived()
}

/** A lost line takes a moment to be known. */
const KNOWN_AFTER = 3000

async function again(fetch: Fetch) {
  await new Promise((done) => setTimeout(done, KNOWN_AFTER))
  await whenFree()
  await fetch().catch(() => {})
}
