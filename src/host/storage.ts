import { logAt } from '@/base/log'
import { type KeyValueStore } from '@/base/platformStore'
import { openDatabase } from './database'

/** Reads all that the phone keeps, so that the app can read and write at once; each change is written behind it. */
export async function openStorage(): Promise<KeyValueStore> {
  const database = await openDatabase()
  const reading = database.transaction('values')
  const [keys, values] = await Promise.all([reading.store.getAllKeys(), reading.store.getAll()])
  const kept = new Map(keys.map((key, i) => [key, values[i]]))
  const written = (writing: Promise<unknown>) =>
    writing.catch((error) => logAt('error', __AT__, '写入手机存储失败:', error))
  return {
    get: (key) => kept.get(key) ?? null,
    set(key, value) {
      const copy = typeof value === 'object' ? JSON.parse(JSON.stringify(value)) : value
      kept.set(key, copy)
      written(database.put('values', copy, key))
    },
    remove(key) {
      kept.delete(key)
      written(database.delete('values', key))
    },
    clear() {
      kept.clear()
      written(database.clear('values'))
    },
  }
}
