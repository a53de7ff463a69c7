/**
 * A write that the server does once, however often it is sent. Until an answer comes, the same fields go out as the
 * same request; changed ones are a new request.
 */
export function once<Fields extends object, Answer>(send: (fields: Fields) => Promise<Answer>) {
  const unanswered = new Map<string, string>()
  return async (fields: Fields): Promise<Answer> => {
    const content = JSON.stringify(fields)
    const requestId = unanswered.get(content) ?? crypto.randomUUID()
    unanswered.set(content, requestId)
    const answer = await send({ ...fields, requestId })
    unanswered.delete(content)
    return answer
  }
}
