import { onShow, toast, useLeave } from '@/host'

/** A page that manages a bar closes when its address names none. */
export function useBarId(id: string) {
  const leave = useLeave()
  if (id) return
  onShow(() => {
    toast('贴吧ID不存在')
    leave()
  })
}
