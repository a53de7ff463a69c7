/**
 * A write that the server does once, however often it is sent. Until an answer comes, the same fields go out as the
 * same request; changed ones are a new request. `contentOf` leaves out what makes it no other one.
 */
export function once<Fields extends object, Answer>(
  send: (fields: Fields) => Promise<Answer>,
  contentOf: (fields: Fields) => object = (fields) => fields,
) {
  const unanswered = new Map<string, string>()
  return async (fields: Fields): Promise<Answer> => {
    const content = JSON.stringify(contentOf(fields))
    const tried = unanswered.get(content)
    const requestId = tried ?? crypto.randomUUID()
    unanswered.set(content, requestId)
    const answer = await send({ ...fields, requestId, ...(tried && { again: true }) })
    unanswered.delete(content)
    return answer
  }
}

/** `once` for what costs money or gold: with another pay password it is still the same payment. */
export const payOnce = <Fields extends { password?: string }, Answer>(
  send: (fields: Fields) => Promise<Answer>,
) => once(send, (fields) => ({ ...fields, password: undefined }))
