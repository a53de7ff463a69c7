import { createHash, randomBytes } from 'node:crypto'
import { ok, Refusal } from './base/answers'
import { text } from './base/checks'
import { input } from './base/input'
import { open } from './base/signedIn'
import type { Feature } from './context'

const LIFE = 5 * 60_000

/** Signing a phone's WeChat in: its user consents, and the app server learns who it is from a code. */
export const weixin: Feature = {
  name: 'weixin',

  serve(app) {
    const codes = new Map<string, { openid: string; time: number }>()

    app.post('/phone/weixin/consent', open, ({ headers }) => {
      for (const [code, { time }] of codes) if (time < Date.now() - LIFE) codes.delete(code)
      const code = randomBytes(16).toString('hex')
      const phone = String(headers['x-phone'] ?? 'a')
      const openid = `o${createHash('sha256').update(phone).digest('base64url').slice(0, 27)}`
      codes.set(code, { openid, time: Date.now() })
      return ok({ code })
    })

    app.get('/weixin/decode', (request) => {
      const { code } = input(request, { code: text })
      const found = codes.get(code)
      codes.delete(code)
      if (!found || found.time < Date.now() - LIFE) throw new Refusal(400, '授权已失效，请重试')
      return ok({ openid: found.openid })
    })
  },
}
