import { ref } from 'vue'
import { getStorageItem } from '@/base/storage'
import { fileUrl } from '@/host'

declare global {
  interface StorageItems {
    /** the path of a kept picture; "" for the app's own */
    barBackgroundImage: string
  }
}

/** What stands behind the head of one's own page, as an address; "" for the app's own picture. */
export function useBackground() {
  const picture = ref('')
  async function load() {
    const path = getStorageItem('barBackgroundImage')
    picture.value = path ? await fileUrl(path).catch(() => '') : ''
  }
  return { picture, load }
}
