/** Hands over what comes in singly as soon as the present turn is over: in order, and up to `most` at a time. */
export function inBatches<T>(most: number, take: (batch: T[]) => void) {
  const waiting: T[] = []
  let next: NodeJS.Immediate | undefined

  function work() {
    clearImmediate(next)
    const batch = waiting.splice(0, most)
    next = waiting.length ? setImmediate(work) : undefined
    take(batch)
  }

  return {
    add(one: T) {
      waiting.push(one)
      next ??= setImmediate(work)
    },
    /** Hands over all that waits now. */
    finish() {
      while (waiting.length) work()
    },
  }
}
