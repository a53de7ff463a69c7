import { reactive } from 'vue'
import { barsApi } from '@/api/bars'
import { useAnswer } from '@/components/lists/useAnswer'
import { useBarId } from './useBarId'

/** The bar that a page is about; the page closes when its address names none. */
export function useBar(id: string, failed = '获取贴吧详情失败') {
  useBarId(id)
  return useAnswer(async () => ({ data: reactive((await barsApi.getBbsDetail(id)).data) }), failed)
}
