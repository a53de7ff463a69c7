import { logAt } from '@/base/log'
import { type KeyValueStore } from '@/base/platformStore'
import { openDatabase } from './database'
import { deleteKeptFiles } from './files'

/** Reads all that the phone keeps, so that the app can read and write at once; changes are written behind it. */
export async function openStorage(): Promise<KeyValueStore> {
  const database = await openDatabase()
  const reading = database.transaction('values')
  const [keys, values] = await Promise.all([reading.store.getAllKeys(), reading.store.getAll()])
  const kept = new Map(keys.map((key, i) => [key, values[i]]))

  const begin = () => database.transaction('values', 'readwrite', { durability: 'relaxed' })
  type Change = (store: ReturnType<typeof begin>['store']) => Promise<unknown>
  let changes: Change[] = []

  /** What changes in one go is written in one go: a reload right after it then loses nothing. */
  function write(change: Change) {
    if (changes.push(change) === 1) queueMicrotask(() => void flush())
  }

  async function flush() {
    const writing = changes
    changes = []
    try {
      const transaction = begin()
      const done = Promise.all([...writing.map((change) => change(transaction.store)), transaction.done])
      transaction.commit()
      await done
    } catch (error) {
      logAt('error', __AT__, '写入手机存储失败:', error)
    }
  }

  return {
    get: (key) => kept.get(key) ?? null,
    set(key, value) {
      const copy = typeof value === 'object' ? JSON.parse(JSON.stringify(value)) : value
      kept.set(key, copy)
      write((store) => store.put(copy, key))
    },
    remove(key) {
      kept.delete(key)
      write((store) => store.delete(key))
    },
    clear() {
      kept.clear()
      write((store) => store.clear())
      // Nobody knows any more what they were.
      void deleteKeptFiles()
    },
  }
}
