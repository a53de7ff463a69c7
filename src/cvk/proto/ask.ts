import { logAt } from '@/base/log'
import { answered } from '@/native/im/coding'
import { operations, type OperationName } from '@/native/im/operations'
import { native } from './bridge'

type Call = (...values: any[]) => unknown

/** What callers get of the module's answer; it may look at the arguments too. */
type Read<F extends Call> = (answer: any, ...values: Parameters<F>) => Awaited<ReturnType<F>>

export type Succeeded<T = void> = ((value: T) => void) | null
export type Failed = ((code: number) => void) | null

/** The call as callers see it: after its own arguments what to do with the answer, and with a failure's code. */
export type Later<F extends Call> = (
  ...values: [...Parameters<F>, success?: Succeeded<ReturnType<F>>, failure?: Failed]
) => Promise<void>

/** An operation that answers at once; `F` is how callers see it. */
export function now<F extends Call>(name: OperationName, read?: Read<F>): F {
  return ((...values: Parameters<F>) => {
    return answered(native(name, values), (answer) => (read ? read(answer, ...values) : answer))
  }) as F
}

/**
 * An operation that answers through callbacks; `F` has the arguments before them, and the answer.
 * Its promise only says that the module has been asked.
 */
export function later<F extends Call>(name: OperationName, read?: Read<F>): Later<F> {
  const count = operations[name].arguments.length - 2
  return async (...values) => {
    const given = values.slice(0, count) as Parameters<F>
    const [success, failure] = values.slice(count) as [Succeeded<ReturnType<F>>?, Failed?]
    native(name, given, {
      success(answer) {
        const value = read ? read(answer, ...given) : answer
        success?.(value)
      },
      failure(code) {
        logAt('warn', __AT__, name, 'failed with', code)
        failure?.(code)
      },
    })
  }
}
