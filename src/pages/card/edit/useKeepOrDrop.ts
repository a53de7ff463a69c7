import { chooseAction, isLoading, onAskUnsaved, onBackPress, useLeave } from '@/host'

/**
 * Before the user goes back from what they have changed: whether to keep it. Whoever doesn't say stays, and so does
 * whoever wants it kept when that fails: `keep` then answers false.
 */
export function useKeepOrDrop(isChanged: () => boolean, keep: () => unknown) {
  const leave = useLeave()

  async function ask() {
    const choice = await chooseAction(['保留', '不保留'], '是否保留此次编辑内容?')
    if (choice < 0) return
    if (choice === 0 && (await keep()) === false) return
    leave()
  }
  onAskUnsaved(isChanged)
  onBackPress(() => {
    // What is on its way can't be dropped any more, and needn't be kept: the page waits for the answer.
    if (isLoading()) return true
    if (!isChanged()) return false
    void ask()
    return true
  })
}
