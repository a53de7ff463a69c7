import { shallowRef } from 'vue'
import { appServerApi, type Gift } from '@/api'
import { getStorageItem } from '@/base/storage'

const gifts = shallowRef<Gift[]>([])

const load = async () => void (gifts.value = (await appServerApi.getGiftList()) ?? [])

/** The catalogue as the phone keeps it, for the panel and all bubbles. */
export function useGiftList() {
  gifts.value = getStorageItem('gift_list') || gifts.value
  return { gifts, load }
}
