import { onScopeDispose, shallowReactive, watch } from 'vue'
import { upToDate } from '@/api/upToDate'
import { errorText } from '@/base/errors'
import { isGone } from '@/base/isGone'
import { onReturn } from '@/host'
import { onConnected, untilReturn } from '../onConnected'

/**
 * What the server answers to one question; `AnswerView` draws it, or `failed`. It is asked again when the page
 * shows anew; what is known stays meanwhile, unless it turns out to be gone. `isWanted`: for a sheet, whether it is open.
 */
export function useAnswer<T>(
  ask: () => Promise<{ data: T }>,
  failed = '加载失败',
  isWanted: () => boolean = () => true,
) {
  let newest = 0
  const answer = shallowReactive({
    data: undefined as T | undefined,
    /** why it isn't known, for the user */
    problem: '',
    /** What is gone can't be loaded by another try. */
    canRetry: true,

    async load(): Promise<void> {
      const mine = ++newest
      const isLost = untilReturn()
      answer.problem = ''
      try {
        const { data } = await upToDate(ask)
        if (mine === newest) answer.data = data
      } catch (error) {
        if (mine !== newest) return
        if (isLost()) return answer.load()
        answer.problem = errorText(error, failed)
        answer.canRetry = !isGone(error)
        if (!answer.canRetry) answer.data = undefined
      }
    },
  })
  const loadIfWanted = () => isWanted() && answer.load()
  watch(isWanted, loadIfWanted, { immediate: true })
  onReturn(loadIfWanted)
  onConnected(() => answer.problem && answer.load(), 'post')
  onScopeDispose(() => newest++)
  return answer
}

export type Answered<T> = ReturnType<typeof useAnswer<T>>
