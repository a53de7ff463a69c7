import type { Moment } from '@/api'
import { getStorageItem, removeStorageItem, setStorageItem } from '@/base/storage'

declare global {
  interface StorageItems {
    /** the first page of what somebody has posted */
    [key: `moments_cache_${string}`]: Moment[]
    /** whose are kept, the last visited first */
    moments_visited: string[]
  }
}

/** The phone reads all that it keeps at each start. */
const MOST = 20

/** Keeps what somebody has posted, for the next visit. */
export const cacheOf = (userId: string) => ({
  read: () => getStorageItem(`moments_cache_${userId}`),

  write(posts: Moment[]) {
    setStorageItem(`moments_cache_${userId}`, posts)
    const before = getStorageItem('moments_visited') ?? []
    const visited = [userId, ...before.filter((id) => id !== userId)]
    for (const id of visited.splice(MOST)) removeStorageItem(`moments_cache_${id}`)
    setStorageItem('moments_visited', visited)
  },
})
