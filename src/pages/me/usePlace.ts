import { ref } from 'vue'
import { logAt } from '@/base/log'
import { getStorageItem, setStorageItem } from '@/base/storage'
import { getPosition, onShow, permissions, systemInfo } from '@/host'
import { askPermission } from '@/services/askPermission'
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
    if (permissions.state(RIGHT) !== 'granted') return (city.value = '未知')
    city.value = await getPosition()
      .then(cityAt)
      .catch((error) => {
        logAt('warn', __AT__, '没有找到所在城市:', error)
        return '未知'
      })
  }

  async function ask() {
    if (systemInfo().platform === 'ios' || getStorageItem(TOLD)) return permissions.ask(RIGHT)
    setStorageItem(TOLD, true)
    return askPermission(
      RIGHT,
      '位置权限使用说明',
      '用于向你推荐附近你可能感兴趣的内容、服务或用户等相关信息，当地天气,以展示与你的距离、提升浏览体验，或帮助你在发布的信息或互动中展示位置。',
      '位置权限未获得，此权限为了给您查看附近的人，请前往设置中打开',
    )
  }

  onShow(look)
  if (permissions.state(RIGHT) !== 'granted') void ask().then(look)
  return city
}
