import type { WebSocket } from 'ws'
import { open } from './base/signedIn'
import type { Feature } from './context'
import { all } from './base/sql'
import { defaultPortrait } from './portraits'

export interface Phones {
  /** Shows an SMS on the phone that asked for it; without an id, on every open phone. */
  sms(phoneId: string | undefined, number: string, text: string): void
  open(phoneId: string, panel: WebSocket): void
}

interface Sms {
  number: string
  text: string
  time: number
}

/** An SMS waits this long for a phone whose panel is just reloading. */
const WAIT = 60_000

export function createPhones(): Phones {
  const panels = new Map<string, Set<WebSocket>>()
  const waiting = new Map<string, Sms[]>()
  const write = (panel: WebSocket, sms: Sms) => panel.send(JSON.stringify(sms))

  return {
    sms(phoneId, number, text) {
      const sms = { number, text, time: Date.now() }
      const meant = phoneId === undefined ? [...panels.values()] : [panels.get(phoneId) ?? []]
      const reached = meant.flatMap((all) => [...all]).filter((panel) => panel.readyState === panel.OPEN)
      for (const panel of reached) write(panel, sms)
      if (phoneId !== undefined && !reached.length) {
        waiting.set(phoneId, [...(waiting.get(phoneId) ?? []), sms])
        for (const [id, all] of waiting) {
          const fresh = all.filter((one) => one.time > Date.now() - WAIT)
          if (fresh.length) waiting.set(id, fresh)
          else waiting.delete(id)
        }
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

/** The people that one can sign in as, for the panel beside a phone. */
export const phonePanel: Feature = {
  name: 'phones',
  serve(app, ctx) {
    app.get('/phone/people', open, () =>
      all<{ displayName: string; portrait: string }>(
        ctx.db,
        `SELECT id AS userId, displayName, phone, portrait FROM user
       WHERE phone IS NOT NULL AND deleted = 0 ORDER BY rowid LIMIT 50`,
      ).map((person) => ({ ...person, portrait: person.portrait || defaultPortrait(person.displayName) })),
    )
  },
}
