import { ref } from 'vue'
import { AppError } from '@/base/errors'
import { logAt } from '@/base/log'
import { ownPage, showLoading } from '@/host'
import { sayFailure } from '../sayFailure'

interface Words {
  /** shown over the page while it lasts */
  loading?: string | (() => string)
  /**
   * for a failure that brings no text of its own; the IM client's ones bring a code. Left out where money moves:
   * without an answer nobody knows whether it did.
   */
  failed?: string | ((code: number) => string)
}

/** Something that can't be started again until it has ended. Its failure is told to the user. */
export function useSubmit<Values extends unknown[]>(
  action: (...values: Values) => Promise<unknown>,
  { loading, failed }: Words = {},
) {
  const busy = ref(false)
  const page = ownPage()

  /** Whether it worked. */
  async function submit(...values: Values): Promise<boolean> {
    if (busy.value) return false
    busy.value = true
    const wait = loading && showLoading(typeof loading === 'string' ? loading : loading(), page)
    try {
      await action(...values)
      return true
    } catch (error) {
      if (!(error instanceof AppError)) logAt('error', __AT__, '操作出错:', error)
      const { errorCode = 0 } = error as Partial<AppError>
      sayFailure(error, typeof failed === 'function' ? failed(errorCode) : failed)
      return false
    } finally {
      if (wait) wait.end()
      busy.value = false
    }
  }

  return { submit, busy }
}
