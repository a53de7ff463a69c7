import type { FastifyInstance } from 'fastify'
import { Refusal } from './base/answers'
import { Malformed } from './base/checks'
import { logFailure } from './base/failures'
import { onlySignedIn } from './base/signedIn'
import type { Context, Feature } from './context'
import { Refused } from './im/act'
import { refusalText } from './im/codes'
import { boundFloods } from './reachesOthers'

/** Serves the features' routes. Their tables are there already. */
export async function serveFeatures(app: FastifyInstance, ctx: Context, features: readonly Feature[]) {
  answerInEnvelopes(app)
  await app.register(async (closed) => {
    onlySignedIn(closed, ctx.accounts.me)
    boundFloods(closed, ctx)
    for (const feature of features) feature.serve(closed, ctx)
  })
}

/** The envelope's code tells how a request ended; callers read it only from an answer with HTTP status 200. */
function answerInEnvelopes(app: FastifyInstance) {
  app.setErrorHandler<Error & { statusCode?: number }>((error, request, reply) => {
    if (error instanceof Refusal) {
      const { code, message: msg, data } = error
      return reply.send({ code, msg, data })
    }
    if (error instanceof Refused) return reply.send({ code: 400, msg: refusalText(error.code) })
    if (error instanceof Malformed) return reply.send({ code: 400, msg: error.message })
    const { statusCode = 500 } = error
    if (statusCode < 500) return reply.send({ code: statusCode, msg: '请求的内容有误' })
    logFailure(`${request.routeOptions.url} failed`, error)
    return reply.send({ code: 500, msg: '服务器出了点问题，请稍后再试' })
  })
  app.addContentTypeParser(
    'application/x-www-form-urlencoded',
    { parseAs: 'string' },
    (_request, body, done) => done(null, Object.fromEntries(new URLSearchParams(String(body)))),
  )
}
