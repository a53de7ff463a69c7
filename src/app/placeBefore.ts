import { Conversation } from '@/cvk'
import { pageUrl } from '@/host'
import { topPage } from '@/host/pages'
import { store } from '@/store'

const KEY = 'placeBefore'

/**
 * For development, where any change can bring a reload: the address of the page that was on top before it. The chat that
 * was open is open again.
 */
export function placeBefore(): string {
  const { address = '', chat } = JSON.parse(sessionStorage.getItem(KEY) ?? '{}')
  addEventListener('pagehide', () => {
    const { route, query } = topPage()!
    const { type, target, line } = store.state.conversation.currentConversationInfo?.conversation ?? {}
    const place = {
      address: pageUrl(`/${route}` as keyof PageQueries, query as never),
      chat: target && [type, target, line],
    }
    sessionStorage.setItem(KEY, JSON.stringify(place))
  })
  if (chat) void store.setCurrentConversation(new Conversation(...(chat as [number, string, number])))
  return address
}
