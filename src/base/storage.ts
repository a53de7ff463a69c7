import { logAt } from './log'
import { platformStore } from './platformStore'
import { deserialize, serialize } from './storedRecord'

/** Kept under their own names and as they are; every other key belongs to the signed-in user. */
const rawKeys = new Set([
  'userId',
  'im_token',
  'token',
  'privacy_agreement',
  'youth_mode_status',
  'youth_mode_password',
  'gift_list',
])
type TextKey =
  'userId' | 'im_token' | 'token' | 'privacy_agreement' | 'youth_mode_status' | 'youth_mode_password'

declare global {
  /**
   * What is stored under each key. A feature adds its own in a file of its own:
   * `declare global { interface StorageItems { post_draft: Draft } }`
   */
  interface StorageItems extends Record<TextKey, string> {}
}

type StorageKey = keyof StorageItems

const MAX_MEMORY_ENTRIES = 5000
const MAX_RECORD_LENGTH = 104857600

/** The app's door to the phone's store, with a memory map in front that spares reading it again. */
export class CacheManager {
  private readonly memory = new Map<string, unknown>()

  static getInstance() {
    return cacheManager
  }

  getItem(key: string): any {
    if (rawKeys.has(key)) return this.read(key) ?? ''
    return deserialize(this.read(this.userKey(key)) as string | null)
  }

  setItem(key: string, value: unknown) {
    if (rawKeys.has(key)) return this.write(key, value)
    const record = serialize(value)
    if (record === null) return logAt('error', __AT__, '序列化失败，无法存储数据', key)
    if (record.length > MAX_RECORD_LENGTH)
      logAt('warn', __AT__, '存储数据超过最大限制，可能导致存储失败', key)
    const userKey = this.userKey(key)
    if (this.memory.size >= MAX_MEMORY_ENTRIES) {
      logAt('warn', __AT__, '内存缓存已满，将清除旧数据')
      this.memory.clear()
    }
    this.write(userKey, record)
  }

  removeItem(key: string) {
    try {
      const name = rawKeys.has(key) ? key : this.userKey(key)
      this.memory.delete(name)
      platformStore.remove(name)
    } catch (error) {
      logAt('error', __AT__, '移除缓存失败:', error)
    }
  }

  getUserId(): string {
    return (this.read('userId') as string | null) ?? ''
  }

  setWithExpiry(key: string, value: unknown, lifetime = 3600000) {
    this.setItem(key, { value, expiry: Date.now() + lifetime })
  }

  getWithExpiry(key: string): any {
    const item = this.getItem(key)
    return item && Date.now() <= item.expiry ? item.value : null
  }

  clearMemoryCache() {
    this.memory.clear()
  }

  /** Forgets what is in memory; stored records stay and are read again when asked for. */
  clear() {
    try {
      const agreement = platformStore.get('privacy_agreement')
      this.memory.clear()
      if (agreement) this.setItem('privacy_agreement', agreement)
    } catch (error) {
      logAt('error', __AT__, '清除缓存失败:', error)
      throw new Error(`CLEAR_CACHE_FAILED: ${(error as Error).message}`)
    }
  }

  private userKey(key: string) {
    return `${this.getUserId()}:${key}`
  }

  private read(name: string): unknown {
    if (this.memory.has(name)) return this.memory.get(name)
    const value = platformStore.get(name)
    if (value !== null) this.memory.set(name, value)
    return value
  }

  /** A write that the phone refuses is logged; this run of the app still reads the new value. */
  private write(name: string, value: unknown) {
    this.memory.set(name, value)
    try {
      platformStore.set(name, value)
    } catch (error) {
      logAt('error', __AT__, `设置${name}失败:`, error)
    }
  }
}

export const cacheManager = new CacheManager()

type Stored<Key extends StorageKey> = Key extends TextKey ? string : StorageItems[Key] | null

/** Without it: "" for the texts that belong to the phone, null for what belongs to the signed-in user. */
export function getStorageItem<Key extends StorageKey>(key: Key): Stored<Key> {
  return cacheManager.getItem(key)
}

export function setStorageItem<Key extends StorageKey>(key: Key, value: StorageItems[Key]) {
  cacheManager.setItem(key, value)
}

export function removeStorageItem(key: StorageKey) {
  cacheManager.removeItem(key)
}

/** What a user who signs out still finds later: else a payment would be made twice, and others wait for read marks. */
const lasting: StorageKey[] = ['unanswered_payments', 'unheardReadings']

/**
 * Leaves on the phone what belongs to other users, the consent to the privacy agreement, and of the user's own what is
 * `lasting`. Nothing of those two stays when the account is closed.
 */
export function clearAllStorage({ isClosed = false } = {}) {
  try {
    const own = `${cacheManager.getUserId()}:`
    const staying = isClosed ? [] : ['privacy_agreement', ...lasting.map((key) => own + key)]
    cacheManager.clear()
    platformStore.clear((key) => {
      const isOthers = key.indexOf(':') > 0 && !key.startsWith(own)
      return !isOthers && !staying.includes(key)
    })
  } catch (error) {
    logAt('error', __AT__, '清除存储失败:', error)
  }
}
