import { onHide, onShow, onUnload } from '@/host'
import { store } from '@/store'

/** The store holds the ticks of the picker on top. One that is covered finds its own again when one comes back to it. */
export function useOwnPicks() {
  const none = { users: [], conversations: [] }
  let own: Pick<typeof store.state.pick, keyof typeof none> | undefined = none
  onShow(() => {
    Object.assign(store.state.pick, own)
    own = undefined
  })
  onHide(() => {
    const { users, conversations } = store.state.pick
    own = { users, conversations }
  })
  onUnload(() => void Object.assign(store.state.pick, none))
}
