import { watch } from 'vue'
import { fetchMedia, pagesArrived, preparePage } from '@/host'
import { isConnected } from '@/store'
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

/**
 * Gets what is soon wanted, the likeliest first, so that it opens at once and is there when the network has gone. One
 * comes after the other: what the user wants meanwhile would wait behind them on a slow line.
 */
export async function fetchAhead() {
  const pages = [
    CHAT_PAGE,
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
  for (const page of pages) await fetchNext(() => preparePage(page))
  await fetchNext(fetchMedia)
  held.push(...pictures.map((src) => Object.assign(new Image(), { src })))
}

/** A lost line takes a moment to be known. */
const KNOWN_AFTER = 3000

async function fetchNext(fetch: () => Promise<unknown>) {
  await pagesArrived()
  try {
    await fetch()
  } catch {
    // Browsers remember what didn't come, so the others aren't asked for before the line is back.
    await new Promise((done) => setTimeout(done, KNOWN_AFTER))
    if (!isConnected()) await new Promise((done) => watch(isConnected, done, { once: true }))
    await fetch().catch(() => {})
  }
}
