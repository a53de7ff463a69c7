import { Conversation } from '@/cvk'
import { isAnythingOpen, pageStack, pageUrl, readUrl } from '@/host'
import type { Page } from '@/host/page'
import { topPage } from '@/host/pages'
import { store } from '@/store'
import { isCalling } from './calls'

const KEY = 'placeBefore'
/** the page that the app has started anew for */
let cameBackTo = ''

/** Remembers over a reload that the user didn't ask for which page is on top, and which chat is open. */
export function keepPlace() {
  const { route, query } = topPage()!
  const { type, target, line } = store.state.conversation.currentConversationInfo?.conversation ?? {}
  const place = {
    address: pageUrl(`/${route}` as keyof PageQueries, query as never),
    chat: target && [type, target, line],
  }
  sessionStorage.setItem(KEY, JSON.stringify(place))
}

/** The address of the page that was kept, once. The chat that was open is open again. */
export function placeBefore(): string {
  const { address = '', chat } = JSON.parse(sessionStorage.getItem(KEY) ?? '{}')
  sessionStorage.removeItem(KEY)
  // Another address was typed since.
  if (!history.state) return ''
  cameBackTo = readUrl(address).route
  if (chat) void store.setCurrentConversation(new Conversation(...(chat as [number, string, number])))
  return address
}

/** Whether a new start would lead to this page and end nothing. Where one hasn't helped, another won't. */
export const mayStartAgain = async (page: Page) =>
  page.route !== cameBackTo &&
  !page.isTold &&
  !(await isCalling()) &&
  page === topPage() &&
  !isAnythingOpen() &&
  !pageStack().some(({ isUnsaved }) => isUnsaved)
