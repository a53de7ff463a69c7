import { expect, test, vi } from 'vitest'
import type { Feature } from './context'

/** The fields that a route reads, noted as it reads them. */
const read = vi.hoisted(() => new Set<string>())
vi.mock('./base/checks', async (load) => {
  const real = await load<typeof import('./base/checks')>()
  const checked: typeof real.checked = (checks, sent) => {
    for (const name of Object.keys(checks)) read.add(name)
    return real.checked(checks, sent)
  }
  return { ...real, checked }
})

// Other tests have loaded the server without the notes.
vi.resetModules()
const [{ features }, { likes }, { testApp }] = await Promise.all([
  import('./app'),
  import('./likes'),
  import('./testApp'),
])

const routes: { method: string; url: string }[] = []
const watcher: Feature = {
  name: 'watcher',
  serve(app) {
    app.addHook('onRoute', ({ method, url }) => {
      if (method !== 'HEAD') routes.push({ method: String(method), url })
    })
  },
}
const { ctx, fetch } = await testApp([{ ...likes, serve() {} }, watcher, ...features], 'an')
// Nobody else asks so much.
vi.spyOn(ctx.im.approaches, 'take').mockReturnValue(true)

type Fields = Record<string, unknown>
const isText = (value: unknown) => typeof value === 'string'

/** The code in the answer's envelope, or else its HTTP status. */
async function codeOf(who: string, { method, url }: (typeof routes)[number], fields: Fields = {}) {
  const address = new URL(url.replace(/:\w+/, '1'), 'http://localhost')
  const headers = { authorization: `Bearer ${who}`, 'content-type': 'application/json' }
  const body = method === 'GET' ? undefined : JSON.stringify(fields)
  // An address carries texts alone.
  const written = Object.entries(fields).map(([name, value]) => [
    name,
    isText(value) ? value : JSON.stringify(value),
  ])
  if (!body) address.search = String(new URLSearchParams(written))
  const answer = await fetch(address, { method, headers, body })
  const [, code = answer.status] = /^\{"code":(\d+)/.exec(await answer.text()) ?? []
  return Number(code)
}

/** What one sees without an account, signing in, and what the trial phones ask for beside the app. */
const forEverybody = `
  /auth/sms/send /auth/msg /auth/code /auth/phone /up/resetByCode /version/:os /register /invite/code.svg
  /serviceAgreement.html /agreement.html /youth.html
  /share/article.html /share/topic.html /share/bar.html /share/moment.html /bar.html /card.html /activity.html
  /magazine/autumn.html /magazine/coffee.html /magazine/knees.html
  /files/:name /avatar /avatar/group /v3/staticmap /v3/place/around /v3/place/text /v3/geocode/regeo
  /phone/people /phone/feedback /phone/complaints /phone/carrier/token /phone/weixin/consent /phone/cashier
  /phone/store/product /phone/store/purchases /phone/store/buy /phone/store/finish`

test('nobody gets an answer without a token, but for what is meant for everybody', async () => {
  const answered = new Set<string>()
  for (const route of routes) if ((await codeOf('', route)) !== 401) answered.add(route.url)
  expect([...answered].toSorted()).toEqual(forEverybody.trim().split(/\s+/).toSorted())
})

/** Can't be turned into a text or a number. */
const neither = { toString: 1, valueOf: 1 }
const odd = [neither, [neither], null, -1, '1e400']
/** With these a route comes to its other fields. */
const usual: Fields = { url: [], images: [], groups: [], memberIds: [], avatar: '', price: '9.9' }

test('whatever stands in a field, a route knows what to say', async () => {
  const lost: string[] = []
  let tried = 0
  for (const route of routes.filter(({ url }) => url !== '/user/info/cancel')) {
    read.clear()
    // No phone gives two routes the same id.
    ctx.db.exec('DELETE FROM repeat')
    await codeOf('an', route)
    // The better the fields, the further a route reads: this grows as it goes.
    for (const name of read) {
      const others = Object.fromEntries([...read].map((other) => [other, usual[other] ?? '1']))
      for (const value of odd) {
        const code = await codeOf('an', route, { ...others, [name]: value })
        tried++
        if (code >= 500) lost.push(`${route.url} ${name}: ${JSON.stringify(value)}`)
      }
    }
  }
  expect(lost).toEqual([])
  expect(tried).toBeGreaterThan(1000)
})
