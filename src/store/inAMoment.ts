import { session } from '@/base/session'

const MOMENT = 1000

/** Gives what has the task done in a moment: once for all who ask until then, and not after the session. */
export function inAMoment(task: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const forget = () => {
    clearTimeout(timer)
    timer = undefined
  }
  session.attach({ end: forget })
  return () => {
    timer ??= setTimeout(() => {
      forget()
      task()
    }, MOMENT)
  }
}
