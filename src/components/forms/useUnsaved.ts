import { confirm, isLoading, onAskUnsaved, onBackPress, useLeave } from '@/host'

const change = {
  title: '修改还没有保存',
  content: '现在返回，刚才的修改就没有了。',
  confirmText: '放弃修改',
}

/**
 * Before the user goes back from what isn't saved, asks whether that is meant. What comes back tells whether it was
 * given up, once an open question is answered.
 */
export function useUnsaved(isChanged: () => boolean, question = change) {
  const leave = useLeave()
  let isGivenUp = Promise.resolve(false)
  onAskUnsaved(isChanged)
  onBackPress(() => {
    if (!isChanged()) return false
    // What is on its way can't be given up any more: the page waits for the answer.
    if (isLoading()) return true
    isGivenUp = confirm({ ...question, cancelText: '继续编辑', danger: true })
    void isGivenUp.then((yes) => yes && leave())
    return true
  })
  return () => isGivenUp
}
