import { fetchMedia, preparePage } from '@/host'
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
  for (const page of pages) preparePage(page).catch(() => {})
  fetchMedia().catch(() => {})
  held.push(...pictures.map((src) => Object.assign(new Image(), { src })))
}
