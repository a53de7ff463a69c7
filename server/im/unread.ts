import type { FastifyInstance } from 'fastify'
import { bearer } from '../accounts'
import { Refusal } from '../base/answers'
import { MOST_WAITING } from '../base/sockets'

/** Gives nobody more answers before they have read those that they have. */
export function boundUnread(app: FastifyInstance) {
  /** by token, in bytes */
  const unread = new Map<string, number>()

  app.addHook('onRequest', async (request) => {
    if ((unread.get(bearer(request)) ?? 0) > MOST_WAITING) throw new Refusal(429, '请求太频繁，请稍后再试')
  })

  app.addHook('onSend', async (request, reply, answer) => {
    const token = bearer(request)
    const length = typeof answer === 'string' ? answer.length : 0
    const add = (more: number) => {
      const left = (unread.get(token) ?? 0) + more
      if (left) unread.set(token, left)
      else unread.delete(token)
    }
    add(length)
    reply.raw.once('close', () => add(-length))
  })
}
