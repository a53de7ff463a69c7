import { computed, ref, shallowRef } from 'vue'
import { appServerApi } from '@/api'
import { AppError } from '@/base/errors'
import { logAt } from '@/base/log'
import { choosePlace, type Spot, toast } from '@/host'
import { askBeforeMap, findPosition, isPositionClosed } from '@/services/askForPosition'

/** stands for a place that has no name yet */
export const NOWHERE = '选择位置'

/** From where the user looks around: the phone's place, or one that they chose. */
export function useWhere() {
  const spot = shallowRef<Spot>()
  const name = ref(NOWHERE)
  const isChoosing = ref(false)

  /** A place that was chosen meanwhile stays. */
  let newest = 0
  async function locate() {
    // Pages look by themselves: who keeps the position private for good isn't led to the settings each time.
    if (isPositionClosed()) return toast('无法获取位置')
    const mine = ++newest
    try {
      const found = await findPosition()
      if (mine !== newest) return
      spot.value = found
    } catch (error) {
      // Who keeps the position private knows it.
      if (!(error instanceof AppError)) toast('无法获取位置')
      return
    }
    const { longitude, latitude } = spot.value
    const district = await appServerApi.getFormattedAddress(longitude, latitude).then(
      ({ data }) => data.district,
      (error) => void logAt('error', __AT__, '获取地址失败:', error),
    )
    if (mine === newest) name.value = district || NOWHERE
  }

  async function choose() {
    if (isChoosing.value) return
    isChoosing.value = true
    try {
      const place = (await askBeforeMap()) && (await choosePlace())
      if (!place) return
      newest++
      spot.value = { longitude: place.longitude, latitude: place.latitude }
      name.value = place.name || place.address
      toast('定位成功', { icon: 'success' })
    } catch {
      toast('无法获取位置')
    } finally {
      isChoosing.value = false
    }
  }

  return {
    spot,
    name,
    locate,
    choose,
    /** as searches take it */
    location: computed(() => (spot.value ? `${spot.value.longitude},${spot.value.latitude}` : '')),
  }
}

export type Where = ReturnType<typeof useWhere>
