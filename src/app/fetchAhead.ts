import { watch } from 'vue'
import { fetchFile, importsEnded, otherFiles } from '@/base/appFiles'
import { insist } from '@/base/insist'
import { fetchMedia, preparePage } from '@/host'
import { isConnected } from '@/store'
import { fetchEmojiFont } from './emojiFont'
import { CHAT_PAGE, PICK_ONE, SIGN_IN, tabs } from './routes'

/** The browser forgets pictures that nobody holds. */
const held: HTMLImageElement[] = []

/** Whoever has just come wants to use the phone: what they may need later takes a second of its processor. */
const A_WHILE = 10_000

let coming: Promise<void> | undefined

/** Gets all that the app is made of, the likeliest first: it opens at once, and is there when the network has gone. */
export const fetchAhead = () => (coming ??= fetchAll())

async function fetchAll() {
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
  const prepare = (page: string) => () => preparePage(page)
  await inTurn([prepare(CHAT_PAGE), fetchEmojiFont, ...pages.map(prepare), fetchMedia])
  if (!import.meta.env.PROD) return
  await new Promise((done) => setTimeout(done, A_WHILE))
  await inTurn([fetchOthers])
}

const fetchOthers = async () =>
  inTurn((await otherFiles()).map((files) => () => Promise.all(files.map(keep))))

async function keep(file: string) {
  const src = `${location.origin}/${file}`
  await fetchFile(src)
  if (file.startsWith('static')) held.push(Object.assign(new Image(), { src }))
}

type Fetch = () => Promise<unknown>
/** What still doesn't come isn't there, and the others don't wait for it. */
const TRIES = 5

/**
 * One comes after the other, and none before what somebody has opened, a page or a part of it: on a slow line that would
 * wait behind them.
 */
async function inTurn(fetches: Fetch[]) {
  for (const fetch of fetches) await insist(() => whenFree().then(fetch), TRIES).catch(() => {})
}

async function whenFree() {
  if (!isConnected()) await new Promise((done) => watch(isConnected, done, { once: true }))
  await importsEnded()
}
