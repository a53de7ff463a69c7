import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import fastify from 'fastify'
import { EndCode } from '../src/native/im/protocol'
import { type Accounts, bearer } from './accounts'
import { Codes } from './accounts/codes'
import { Refusal } from './base/answers'
import { updateTables } from './base/tables'
import type { Feature } from './context'
import { testServer } from './im/testServer'
import { createPhones } from './phones'
import { repeats } from './repeats'
import { serveFeatures } from './serveFeatures'
import { createTill } from './wallet/till'

/** Some features over data in memory, for people whose ids, names and tokens are the words given. */
export async function testApp(features: Feature[], ...people: string[]) {
  const { db, im, state } = testServer(...people)
  updateTables(db, [repeats, ...features])
  const listeners: ((userId: string) => void)[] = []
  const accounts = {
    me(request) {
      if (people.includes(bearer(request))) return bearer(request)
      throw new Refusal(401, '请先登录')
    },
    byImToken: (token) => (people.includes(token) ? { userId: token, platform: 2 } : undefined),
    imTokenEnd: () => EndCode.KickedOff,
    onEnded: (listener) => void listeners.push(listener),
  } as Partial<Accounts> as Accounts
  const ctx = {
    db,
    im,
    accounts,
    phones: createPhones(),
    codes: new Codes(),
    till: createTill(db),
    features,
    dataDir: mkdtempSync(join(tmpdir(), 'app-')),
  }
  const app = fastify()
  await serveFeatures(app, ctx, features)
  return {
    ctx,
    state,

    /** One of somebody's sign-ins has ended. */
    signedOff: (userId: string) => listeners.forEach((hear) => hear(userId)),

    /** A whole answer, for what isn't an envelope. */
    get: (who: string, url: string) => app.inject({ url, headers: { authorization: `Bearer ${who}` } }),

    /** A whole answer to who hasn't signed in. */
    post: (url: string, payload: object) => app.inject({ method: 'POST', url, payload }),

    /** What `fetch` is to a phone. */
    async fetch(address: string | URL, init?: RequestInit) {
      const asked = new Request(address, init)
      const { statusCode, body } = await app.inject({
        method: asked.method as 'GET',
        url: asked.url,
        headers: Object.fromEntries(asked.headers),
        payload: asked.body ? Buffer.from(await asked.arrayBuffer()) : undefined,
      })
      return new Response(body, { status: statusCode })
    },

    /** The envelope that somebody gets; with a body it is a POST, unless told otherwise. */
    async ask(
      who: string,
      url: string,
      body?: object,
      method: 'GET' | 'POST' | 'DELETE' = body ? 'POST' : 'GET',
    ) {
      const headers = { authorization: `Bearer ${who}` }
      return (await app.inject({ method, url, headers, payload: body })).json()
    },
  }
}
