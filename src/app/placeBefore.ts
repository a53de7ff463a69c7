import { Conversation } from '@/cvk'
import { pageUrl } from '@/host'
import { topPage } from '@/host/pages'
import { store } from '@/store'

const KEY = 'placeBefore'

/**
 * The address of the page that was on top before a reload, while the chat that was open is open again: whoever works on
 * the app brings a reload with nearly any change.
 */
export function placeBefore(): string {
  addEventListener('pagehide', keepPlace)
  const { address = '', chat } = JSON.parse(sessionStorage.getItem(KEY) ?? '{}')
  sessionStorage.removeItem(KEY)
  // Another address was typed since.
  if (!history.state) return ''
  if (chat) void store.setCurrentConversation(new Conversation(...(chat as [number, string, number])))
  return address
}

function keepPlace() {
  const { route, query } = topPage()!
  const { type, target, line } = store.state.conversation.currentConversationInfo?.conversation ?? {}
  const place = {
    address: pageUrl(`/${route}` as keyof PageQueries, query as never),
    chat: target && [type, target, line],
  }
  sessionStorage.setItem(KEY, JSON.stringify(place))
}
