import type { FastifyInstance } from 'fastify'
import { Refusal } from './base/answers'
import type { Context } from './context'

declare module 'fastify' {
  interface FastifyContextConfig {
    reachesOthers?: boolean
  }
}

/** Given to a route by which others get to see what somebody does: `app.post('/user/comment', reachesOthers, …)`. */
export const reachesOthers = { config: { reachesOthers: true } }

/** As many messages to strangers does each count as: a hundred in a minute, which nobody writes by hand. */
const WEIGHT = 20

/** Lets nobody flood others that way. */
export function boundFloods(app: FastifyInstance, { im }: Context) {
  app.addHook('preHandler', async ({ me, routeOptions }) => {
    if (routeOptions.config.reachesOthers && !im.approaches.take(me, WEIGHT)) {
      throw new Refusal(429, '操作太频繁，请稍后再试')
    }
  })
}
