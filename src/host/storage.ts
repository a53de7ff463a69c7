import { type KeyValueStore, SPARE } from '@/base/platformStore'
import { inStore } from './database'
import { deleteFilesIn, keepHeld } from './files'
import { notKept } from './notKept'
import { SHELF } from './shelf'

/** Reads all that the app needs to start, so that it can read and write at once; changes are written behind it. */
export async function openStorage(): Promise<KeyValueStore> {
  const atStart = IDBKeyRange.upperBound(SHELF)
  let values!: IDBRequest<unknown[]>
  const keys = await inStore('values', 'readonly', (store) => {
    values = store.getAll(atStart)
    return store.getAllKeys(atStart)
  })
  const kept = new Map(keys.map((key, i) => [String(key), values.result[i]]))

  /** what has changed, or was refused, since it was last written */
  let changed = new Set<string>()
  let isDue = false

  /** What changes in one go is written in one go: a reload right after it then loses nothing. */
  function change(key: string) {
    changed.add(key)
    if (!isDue) queueMicrotask(flush)
    isDue = true
  }

  async function flush() {
    const keys = [...changed]
    changed = new Set()
    isDue = false
    // What there is no room for keeps nothing else out, and is tried again with the next change.
    const write = async (key: string) => {
      await writeAll([key]).catch((error) => {
        changed.add(key)
        if (!key.endsWith(SPARE)) notKept(error)
      })
    }
    await writeAll(keys).catch(() => Promise.all(keys.map(write)))
    await keepHeld()
  }

  const writeAll = (keys: string[]) =>
    inStore('values', 'readwrite', (store) => {
      for (const key of keys) {
        if (kept.has(key)) store.put(kept.get(key), key)
        else store.delete(key)
      }
    })

  function remove(key: string) {
    kept.delete(key)
    change(key)
  }

  return {
    get: (key) => kept.get(key) ?? null,
    set(key, value) {
      kept.set(key, typeof value === 'object' ? JSON.parse(JSON.stringify(value)) : value)
      change(key)
    },
    remove,
    keys: () => [...kept.keys()],
    clear(isMeant) {
      const gone = [...kept].filter(([key]) => isMeant(key))
      for (const [key] of gone) remove(key)
      void deleteFilesIn(gone.join())
    },
  }
}
