import type { FastifyInstance, FastifyRequest } from 'fastify'

declare module 'fastify' {
  interface FastifyRequest {
    /** the acting user, known by the token */
    me: string
  }
  interface FastifyContextConfig {
    open?: boolean
  }
}

/** Given to a route, lets everybody in: `app.get('/avatar', open, …)`. */
export const open = { config: { open: true } }

/** Closes all routes of `app` to those whom `who` doesn't know; it throws for them. */
export function onlySignedIn(app: FastifyInstance, who: (request: FastifyRequest) => string) {
  app.decorateRequest('me', '')
  const know = async (request: FastifyRequest) => {
    if (!request.routeOptions.config.open) request.me = who(request)
  }
  app.addHook('onRequest', know)
  // A body can take its time, in which the sign-in may end.
  app.addHook('preHandler', async (request) => {
    if (request.body !== undefined) await know(request)
  })
}
