/** Who does the same so long after the last try means another one, in milliseconds. */
export const TRYING = 10 * 60_000

/**
 * A write that the server does once, however often it is tried. Until an answer comes, the same fields go out as the
 * same request; changed ones are a new request. `contentOf` leaves out what makes it no other one.
 */
export function once<Fields extends object, Answer>(
  send: (fields: Fields) => Promise<Answer>,
  contentOf: (fields: Fields) => object = (fields) => fields,
) {
  const unanswered = new Map<string, { requestId: string; time: number }>()
  return async (fields: Fields): Promise<Answer> => {
    const content = JSON.stringify(contentOf(fields))
    const last = unanswered.get(content)
    const again = !!last && Date.now() - last.time < TRYING
    const requestId = again ? last.requestId : crypto.randomUUID()
    unanswered.set(content, { requestId, time: Date.now() })
    const answer = await send({ ...fields, requestId, ...(again && { again }) })
    unanswered.delete(content)
    return answer
  }
}

/** `once` for what costs money or gold: with another pay password it is still the same payment. */
export const payOnce = <Fields extends { password?: string }, Answer>(
  send: (fields: Fields) => Promise<Answer>,
) => once(send, (fields) => ({ ...fields, password: undefined }))
