import type { ServerResponse } from 'node:http'
import type { Feature } from './context'
import { all } from './im/sql'
import { defaultPortrait } from './portraits'

export interface Phones {
  /** Shows an SMS on the phone that asked for it; without an id, on every open phone. */
  sms(phoneId: string | undefined, number: string, text: string): void
  open(phoneId: string, panel: ServerResponse): void
}

interface Sms {
  number: string
  text: string
  time: number
}

/** An SMS waits this long for a phone whose panel is just reloading. */
const WAIT = 60_000

export function createPhones(): Phones {
  const panels = new Map<string, Set<ServerResponse>>()
  const waiting = new Map<string, Sms[]>()
  const write = (panel: ServerResponse, sms: Sms) =>
    panel.write(`event: sms\ndata: ${JSON.stringify(sms)}\n\n`)

  return {
    sms(phoneId, number, text) {
      const sms = { number, text, time: Date.now() }
      const reached = phoneId === undefined ? [...panels.values()] : [panels.get(phoneId) ?? new Set()]
      for (const panel of reached.flatMap((open) => [...open])) write(panel, sms)
      if (phoneId !== undefined && !panels.has(phoneId)) {
        const fresh = (waiting.get(phoneId) ?? []).filter((one) => one.time > Date.now() - WAIT)
        waiting.set(phoneId, [...fresh, sms])
      }
    },

    open(phoneId, panel) {
      const open = panels.get(phoneId) ?? new Set()
      panels.set(phoneId, open.add(panel))
      panel.on('close', () => {
        open.delete(panel)
        if (!open.size) panels.delete(phoneId)
      })
      for (const sms of waiting.get(phoneId) ?? []) {
        if (sms.time > Date.now() - WAIT) write(panel, sms)
      }
      waiting.delete(phoneId)
    },
  }
}

/** What the panel beside a phone asks: the SMS inbox, and the people that one can sign in as. */
export const phonePanel: Feature = (app, ctx) => {
  app.get<{ Querystring: { phone?: string } }>('/phone/events', (request, reply) => {
    reply.hijack()
    reply.raw.writeHead(200, { 'content-type': 'text/event-stream', 'cache-control': 'no-store' })
    reply.raw.write(': open\n\n')
    ctx.phones.open(request.query.phone ?? 'a', reply.raw)
  })

  app.get('/phone/people', () =>
    all<{ displayName: string; portrait: string }>(
      ctx.db,
      `SELECT id AS userId, displayName, phone, portrait FROM user
       WHERE phone IS NOT NULL AND deleted = 0 ORDER BY rowid LIMIT 50`,
    ).map((person) => ({ ...person, portrait: person.portrait || defaultPortrait(person.displayName) })),
  )
}
