import { confirm, isLoading, onBackPress, useLeave } from '@/host'

const change = {
  title: '修改还没有保存',
  content: '现在返回，刚才的修改就没有了。',
  confirmText: '放弃修改',
}

/** Before the user goes back from what isn't saved, asks whether that is meant. */
export function useUnsaved(isChanged: () => boolean, question = change) {
  const leave = useLeave()
  onBackPress(() => {
    if (!isChanged()) return false
    // What is on its way can't be given up any more: the page waits for the answer.
    if (isLoading()) return true
    void confirm({ ...question, cancelText: '继续编辑', danger: true }).then((yes) => yes && leave())
    return true
  })
}
