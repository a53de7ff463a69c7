import { onTabTap } from '@/host'
import { store } from '@/store'

const DOUBLE = 300

/** Two quick taps on the tab bring the next conversation with something unread to the top. */
export function useNextUnread(scrollTo: (place: number) => void) {
  let lastTap = 0
  let current = -1
  onTabTap(() => {
    const now = Date.now()
    const isDouble = now - lastTap < DOUBLE
    lastTap = now
    const unread = store.state.conversation.conversationInfoList.flatMap(({ _unread }, place) =>
      _unread > 0 ? [place] : [],
    )
    if (!isDouble || !unread.length) return
    current = (current + 1) % unread.length
    scrollTo(unread[current]!)
  })
}
