import { watch } from 'vue'
import { isConnected } from '@/store'

/**
 * Does it again each time a lost line is back: also pictures get another chance then. What only mends a failure comes
 * last, with the flush "post": a page may have asked anew by itself.
 */
export const onConnected = (again: () => unknown, flush?: 'post') =>
  watch(isConnected, (is) => is && again(), { flush })

let returns = 0
onConnected(() => returns++)

/** Gives what tells whether a lost line has come back since: what was asked before went with it, and fails late. */
export function untilReturn() {
  const before = returns
  return () => returns > before
}
