import { AppError } from '@/base/errors'
import { change } from './upToDate'

/** Who does the same so long after the last try means another one, in milliseconds. */
export const TRYING = 10 * 60_000

/** The last try of a write that has no answer yet. */
export interface Try {
  requestId: string
  time: number
}

/** By the content of the writes. */
interface Tries {
  get(content: string): Try | undefined
  set(content: string, tried: Try): unknown
  delete(content: string): unknown
}

/**
 * A write that the server does once, however often it is tried. Until an answer comes, the same fields go out as the
 * same request; changed ones are a new request. `contentOf` leaves out what makes it no other one.
 */
export function once<Fields extends object, Answer>(
  send: (fields: Fields) => Promise<Answer>,
  contentOf: (fields: Fields) => object = (fields) => fields,
  unanswered: Tries = new Map<string, Try>(),
) {
  return async (fields: Fields): Promise<Answer> => {
    const content = JSON.stringify(contentOf(fields))
    const last = unanswered.get(content)
    const again = !!last && Date.now() - last.time < TRYING
    const requestId = again ? last.requestId : crypto.randomUUID()
    unanswered.set(content, { requestId, time: Date.now() })
    try {
      const answer = await change(() => send({ ...fields, requestId, ...(again && { again }) }))
      unanswered.delete(content)
      return answer
    } catch (error) {
      // Nothing was done, unless an earlier try has had no answer.
      if (!again && isRefusal(error)) unanswered.delete(content)
      throw error
    }
  }
}

/** After a server's own failure, or one on the way there, nobody knows what was done. */
const isRefusal = (error: unknown) =>
  error instanceof AppError && error.errorCode >= 400 && error.errorCode < 500
