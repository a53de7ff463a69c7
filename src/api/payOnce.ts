import { getStorageItem, setStorageItem } from '@/base/storage'
import { once, type Try, TRYING } from './once'

declare global {
  interface StorageItems {
    /** by what was to be paid */
    unanswered_payments: Record<string, Try>
  }
}

/** By request, when it was tried in this run of the app: the phone's clock may be set before the next try. */
const triedAt = new Map<string, number>()

const tries = () =>
  Object.entries(getStorageItem('unanswered_payments') ?? {})
    .map(([content, { requestId, time }]): [string, Try] => {
      const passed = performance.now() - (triedAt.get(requestId) ?? -Infinity)
      return [content, { requestId, time: Math.max(time, Date.now() - passed) }]
    })
    .filter(([, { time }]) => Date.now() - time < TRYING)

/** Whether a payment has no answer yet: it may have taken what a second try seems to lack. */
export const hasUnansweredPayment = () => tries().length > 0

/**
 * `once` for what costs money or gold. It is still the same payment when it is tried with another pay password, in
 * another way to pay, or after a new start of the app. `name` tells it from other kinds of payments.
 */
export function payOnce<Fields extends object, Answer>(
  name: string,
  send: (fields: Fields) => Promise<Answer>,
) {
  const keep = (all: [string, Try][]) => setStorageItem('unanswered_payments', Object.fromEntries(all))
  return once(send, (fields) => ({ name, ...fields, payType: undefined, password: undefined }), {
    get: (content) => Object.fromEntries(tries())[content],
    set(content, tried) {
      triedAt.set(tried.requestId, performance.now())
      keep([...tries(), [content, tried]])
    },
    delete: (content) => keep(tries().filter(([other]) => other !== content)),
  })
}
