import type { Im } from './core'

/** How long an answer holds, so that nobody is asked for again and again who doesn't exist. */
const LASTS = 30_000

/**
 * Asks the server for records that this phone doesn't hold, all of one go in one batch. They arrive as rows, and
 * who waits for them hears of them there.
 */
export function unknownOnes(im: Im, operation: string) {
  const askedAt = new Map<string, number>()
  let batch: string[] = []

  function send() {
    const ids = batch
    batch = []
    im.ask(operation, ids).catch(() => {
      for (const id of ids) askedAt.delete(id)
    })
  }

  return (id: string, again = false) => {
    if (!id || batch.includes(id)) return
    const now = Date.now()
    if (!again && now - (askedAt.get(id) ?? 0) < LASTS) return
    askedAt.set(id, now)
    if (batch.push(id) === 1) queueMicrotask(send)
  }
}
