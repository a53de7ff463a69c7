import type { BarInShort } from '@/api'
import { getStorageItem, setStorageItem } from '@/base/storage'

declare global {
  interface StorageItems {
    /** the bars that the user has opened, the newest first */
    barViewHistory: BarInShort[]
  }
}

export const viewedBars = () => getStorageItem('barViewHistory') ?? []

/** A bar that is there already stays where it is. */
export function rememberBar({ id, name, avatar, fansNum, topicNum, follow }: BarInShort) {
  const bars = viewedBars()
  if (bars.some((bar) => bar.id === id)) return
  setStorageItem('barViewHistory', [{ id, name, avatar, fansNum, topicNum, follow }, ...bars])
}
