import { confirm, onBackPress, useLeave } from '@/host'

/** Before the user goes back from what isn't saved, asks whether that is meant. */
export function useUnsaved(isChanged: () => boolean) {
  const leave = useLeave()
  onBackPress(() => {
    if (!isChanged()) return false
    const question = { title: '修改还没有保存', content: '现在返回，刚才的修改就没有了。' }
    void confirm({ ...question, confirmText: '放弃修改', cancelText: '继续编辑', danger: true }).then(
      (yes) => yes && leave(),
    )
    return true
  })
}
