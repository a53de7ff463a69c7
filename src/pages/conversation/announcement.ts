import { shallowRef } from 'vue'
import { recordIn } from '@/base/recordIn'
import { session } from '@/base/session'
import { getStorageItem, setStorageItem } from '@/base/storage'

declare global {
  interface StorageItems {
    /** JSON: group id and announcement to when it was read */
    readAnnouncements: string
  }
}

/** Another text is another announcement. */
export function getAnnouncementHash(text: string) {
  let hash = 0
  for (let i = 0; i < text.length; i++) hash = (hash * 31 + text.charCodeAt(i)) | 0
  return Math.abs(hash).toString(16)
}

const keyOf = (groupId: string, text: string) => `${groupId}_${getAnnouncementHash(text)}`

const read = shallowRef<Record<string, number>>()
session.attach({ end: () => (read.value = undefined) })

const stored = (): Record<string, number> => recordIn(getStorageItem('readAnnouncements'))

export const hasReadAnnouncement = (groupId: string, text: string) =>
  keyOf(groupId, text) in (read.value ??= stored())

export function markAnnouncementRead(groupId: string, text: string) {
  read.value = { ...stored(), [keyOf(groupId, text)]: Date.now() }
  setStorageItem('readAnnouncements', JSON.stringify(read.value))
}
