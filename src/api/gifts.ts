import { setStorageItem } from '@/base/storage'
import { _get, _post } from './core'
import { once } from './once'
import type { Paid } from './wallet'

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

  /** Pays for a gift in gold and writes it into the group named, or else into the chat with its receiver. */
  sendGift: once((gift: { userId: string; groupId?: string; giftId: number; num: number }) =>
    _post<Paid>('/gift/send', gift, 'form'),
  ),
}
