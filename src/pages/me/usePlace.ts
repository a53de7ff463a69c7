import { ref } from 'vue'
import { logAt } from '@/base/log'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { getPosition, onShow, permissions, systemInfo } from '@/host'
import { askForPosition, mayFindPosition } from '@/services/askForPosition'
import { cityAt } from '@/services/cityAt'

declare global {
  interface StorageItems {
    hasShownLocationPermissionTip: boolean
  }
}

const RIGHT = 'ACCESS_FINE_LOCATION'
const TOLD = 'hasShownLocationPermissionTip'

/** The city that the phone is in, looked up each time the page shows. What the position is for is told once. */
export function usePlace() {
  const city = ref('')

  async function look() {
    if (!mayFindPosition()) return (city.value = '未知')
    city.value = await getPosition()
      .then(cityAt)
      .catch((error) => {
        logAt('warn', __AT__, '没有找到所在城市:', error)
        return city.value || '未知'
      })
  }

  async function ask() {
    if (systemInfo().platform === 'ios' || getStorageItem(TOLD)) return permissions.ask(RIGHT)
    setStorageItem(TOLD, true)
    return askForPosition()
  }

  onShow(look)
  if (!mayFindPosition()) void ask().then(look)
  return city
}
