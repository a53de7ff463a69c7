import { afterAll, vi } from 'vitest'
import { PATIENCE } from './limits'

const { waitFor } = vi

vi.waitFor = (check, options) => waitFor(check, Object.assign({ timeout: PATIENCE, interval: 10 }, options))

/** The next file may run in the same process. */
afterAll(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})
