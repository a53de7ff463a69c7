import { ref } from 'vue'
import type { Bar } from '@/api'
import { barsApi } from '@/api/bars'
import { errorText } from '@/base/errors'
import { onShow, toast } from '@/host'
import { useBarId } from './useBarId'

/** The bar that a page is about; the page closes when its address names none. */
export function useBar(id: string) {
  const bar = ref<Bar>()
  useBarId(id)
  onShow(async () => {
    if (!id) return
    try {
      bar.value = (await barsApi.getBbsDetail(id)).data
    } catch (error) {
      toast(errorText(error, '获取贴吧详情失败'))
    }
  })
  return bar
}
