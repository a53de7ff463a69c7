import { afterAll, vi } from 'vitest'

const { waitFor } = vi

/** Whatever takes longer has failed: a busy machine needs a while for what is there at once on a quiet one. */
vi.waitFor = (check, options) =>
  waitFor(check, typeof options === 'number' ? options : { timeout: 30_000, interval: 10, ...options })

/** The next file may run in the same process. */
afterAll(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})
