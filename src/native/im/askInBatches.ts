import type { Core } from './core'

/** So long nobody is asked for again who wasn't found. */
const LASTS = 30_000

/**
 * Asks the server for records that this phone doesn't hold, all of one go in one batch. They arrive as rows, and
 * who waits for them hears of them there.
 */
export function askInBatches(core: Core, operation: string) {
  const askedAt = new Map<string, number>()
  let batch: string[] = []

  function send() {
    const ids = batch
    batch = []
    core.ask(operation, ids).catch(() => {
      for (const id of ids) askedAt.delete(`${core.me} ${id}`)
    })
  }

  return (id: string, again = false) => {
    const mine = `${core.me} ${id}`
    const now = Date.now()
    if (!id || batch.includes(id) || (!again && now - (askedAt.get(mine) ?? 0) < LASTS)) return
    askedAt.set(mine, now)
    if (batch.push(id) === 1) queueMicrotask(send)
  }
}
