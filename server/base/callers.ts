import type { IncomingMessage } from 'node:http'
import type { FastifyInstance } from 'fastify'
import { Refusal } from './answers'

/** The names that lead to this machine wherever one is. */
const names = new Set(['127.0.0.1', 'localhost', '[::1]'])

/** What only the app's own pages may ask for: signing in, passwords, and whatever a phone shows, such as its SMS. */
const ownPagesOnly = /^\/(phone|auth|up)\//

export function keepOthersOut(app: FastifyInstance) {
  app.addHook('onRequest', async ({ raw, routeOptions }, reply) => {
    if (!callsThisMachine(raw)) {
      return reply.code(403).send({ code: 403, msg: '请用 127.0.0.1 或 localhost 打开 Tessaly' })
    }
    if (ownPagesOnly.test(routeOptions.url ?? '') && isOfOtherSite(raw)) {
      throw new Refusal(403, '其他网站不能使用这台手机')
    }
  })
}

/**
 * Whether a request calls the server by a name of this machine. A website can let a name of its own lead here, and
 * its pages would then count as the app's.
 */
export function callsThisMachine({ headers }: IncomingMessage) {
  return names.has((headers.host ?? '').replace(/:\d+$/, '').toLowerCase())
}

/** Browsers let any website send requests to this machine, and say whose page it was. */
export function isOfOtherSite({ headers }: IncomingMessage) {
  const { origin, host, 'sec-fetch-site': site } = headers
  if (origin) return origin !== `http://${host}`
  return site !== undefined && site !== 'same-origin' && site !== 'none'
}
