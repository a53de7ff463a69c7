import { setStorageItem } from '@/base/storage'
import { _get } from './core'

export interface Gift {
  id: number
  name: string
  url: string
  /** in gold coins */
  price: number
}

declare global {
  interface StorageItems {
    gift_list: Gift[]
  }
}

export const gifts = {
  /** The catalogue; message views and gift panels read the stored copy. */
  async getGiftList(): Promise<Gift[] | undefined> {
    const { data } = await _get<Gift[]>('/gift/list')
    if (data) setStorageItem('gift_list', data)
    return data ?? undefined
  },
}
