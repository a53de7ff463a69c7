import { createHmac, randomBytes } from 'node:crypto'
import { readFileSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import fastify from 'fastify'
import type { Database } from 'libsql'
import type { Accounts } from '../accounts'
import { getUser } from '../accounts/users'
import { callsThisMachine } from '../base/callers'
import { text } from '../base/checks'
import { input } from '../base/input'
import { run } from '../base/sql'
import { redeemAuthCode } from '../im/operations/applications'

const HOST = '127.0.0.1'
const APP = 'outing'

const file = (path: string) => readFileSync(new URL(path, import.meta.url), 'utf8')

/** Pages of the outside services that the app shows, by their names in the app's settings. */
const services = ['shop', 'ai', 'video', 'game', 'community', 'activity', 'news']

/**
 * Plays the services and web apps of others. They have an address of their own, as in life: what comes from the app's
 * would run in its frames without one.
 */
export async function startOutside(db: Database, accounts: Pick<Accounts, 'byAccessToken'>, port: number) {
  const secret = randomBytes(32).toString('hex')
  run(db, 'INSERT OR REPLACE INTO application VALUES (?, 0, ?, ?)', APP, HOST, secret)

  const app = fastify({ forceCloseConnections: true })
  app.addHook('onRequest', async ({ raw }, reply) => {
    if (!callsThisMachine(raw)) return reply.code(403).send()
  })
  const serve = (path: string, type: string, content: string) =>
    app.get(path, (_request, reply) => reply.type(`${type}; charset=utf-8`).send(content))
  serve('/look.css', 'text/css', file('look.css'))
  serve('/service/:name', 'text/html', file('service.html'))
  serve('/workspace/', 'text/html', file('webApp.html'))
  const bridge = file('../../public/static/js/bridgeClientImpl.js')
  serve('/static/js/bridgeClientImpl.js', 'text/javascript', bridge)

  const named = (userId = '') => ({ displayName: getUser(db, userId)?.displayName })
  app.post('/account', (request) => named(accounts.byAccessToken(input(request, { token: text }).token)))

  app.post('/workspace/config', () => {
    const timestamp = String(Date.now())
    const nonceStr = randomBytes(8).toString('hex')
    const signature = createHmac('sha256', secret).update(`${APP}|${timestamp}|${nonceStr}`).digest('hex')
    return { timestamp, nonceStr, signature }
  })
  app.post('/workspace/login', (request) =>
    named(redeemAuthCode(db, APP, input(request, { code: text }).code)),
  )

  // Beside the app's own port, unless somebody has it.
  await app.listen({ port, host: HOST }).catch(() => app.listen({ port: 0, host: HOST }))
  const origin = `http://${HOST}:${(app.server.address() as AddressInfo).port}`

  return {
    close: () => app.close(),

    /** What the app is told of them. */
    settings: {
      SERVICE_URLS: Object.fromEntries(services.map((name) => [name, `${origin}/service/${name}`])),
      WORKSPACE_URL: `${origin}/workspace/`,
      WORKSPACE_ORIGINS: [origin],
    },
  }
}
