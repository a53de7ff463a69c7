import { ok } from './base/answers'
import type { Feature } from './context'

/** The catalogue is empty until gifts can be paid for. */
export const gifts: Feature = (app, ctx) => {
  app.get('/gift/list', (request) => {
    ctx.accounts.me(request)
    return ok([])
  })
}
