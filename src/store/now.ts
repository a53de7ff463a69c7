import { customRef } from 'vue'
import { cvk, EventType } from '@/cvk'
import { onAppShow } from '@/host'

const MINUTE = 60_000

const here = () => Date.now() + (cvk.isInitialized ? cvk.getServerDeltaTime() : 0)

let moveOn: () => void
let next: ReturnType<typeof setTimeout> | undefined

const clock = customRef<number>((follow, move) => {
  moveOn = () => {
    clearTimeout(next)
    next = undefined
    move()
  }
  return {
    get() {
      follow()
      const time = here()
      next ??= setTimeout(moveOn, MINUTE - (time % MINUTE))
      return time
    },
    set() {},
  }
})

/**
 * The time by the server's clock, which is the same on all phones. What was worked out with it is worked out anew as
 * each minute begins, and when the app shows again. Rows of long lists take it through `computed`: they are then drawn
 * anew only when their words have changed.
 */
export const now = () => clock.value

onAppShow(() => moveOn())
// With a connection comes the server's time.
cvk.eventEmitter.on(EventType.ConnectionStatusChanged, () => moveOn())
