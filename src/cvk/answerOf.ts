import { AppError } from '@/base/errors'
import { patience } from '@/host/dialogs'
import { network } from '@/host/network'
import { notHere } from '@/host/phone'
import { NOT_HERE } from '@/native/im/protocol'

/** The code with which an operation fails that had no answer: nobody knows whether it was done. */
export const OFFLINE = 1

/** The IM server doesn't do it. */
class ImRefusal extends Error {
  constructor(readonly errorCode: number) {
    super(`IM ${errorCode}`)
    this.name = 'ImRefusal'
  }
}

function failure(code: number) {
  if (code === OFFLINE) return new AppError(code, '网络错误，请稍后重试')
  return code === NOT_HERE ? new AppError(code, notHere('这样做')) : new ImRefusal(code)
}

/**
 * What an operation answers through its callbacks:
 * `await answerOf((done, failed) => cvk.setFriendAlias(id, alias, done, failed))`
 * The user waits for it, so without a network it fails at once. It also does when they have waited long enough, but then
 * it may still be done.
 */
export const answerOf = <T = void>(
  ask: (done: (value: T) => void, failed: (code: number) => void) => unknown,
): Promise<T> =>
  new Promise((done, fail) => {
    const failed = (code: number) => fail(failure(code))
    // It waits for the line, and is done once that is back.
    const late = () => fail(new AppError(OFFLINE, '还没有回应，请稍后看看有没有完成'))
    patience()?.addEventListener('abort', late)
    if (network.online) ask(done, failed)
    else failed(OFFLINE)
  })
