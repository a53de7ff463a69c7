import { onHide, onShow, onUnload } from '@/host'
import { store } from '@/store'

/** The store holds the ticks of the picker on top. One that is covered finds its own again when one comes back to it. */
export function useOwnPicks() {
  const { pick } = store.state
  let own: Pick<typeof pick, 'users' | 'conversations'> | undefined = { users: [], conversations: [] }
  onShow(() => {
    Object.assign(pick, own)
    own = undefined
  })
  onHide(() => {
    const { users, conversations } = pick
    own = { users, conversations }
  })
  onUnload(() => {
    // A covered one leaves those of the picker on top.
    if (pick.users === own?.users) pick.users = []
    if (pick.conversations === own?.conversations) pick.conversations = []
  })
}
