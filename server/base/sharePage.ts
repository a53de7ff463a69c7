import type { FastifyInstance } from 'fastify'
import { Refusal } from './answers'
import type { Check } from './checks'
import { input } from './input'
import { escaped, page } from './page'
import { open } from './signedIn'

/** `address`: of the app's page for it, below `pages/` */
export type Shown = [title: string, note: string, text: string, address: string]

/** A page for somebody without the app, to whom something was passed on. `name` is that of its id in the link. */
export function servePage<Id>(
  app: FastifyInstance,
  path: string,
  name: string,
  check: Check<Id>,
  find: (id: Id) => Shown,
) {
  app.get(path, open, (request, reply) => {
    reply.type('text/html; charset=utf-8')
    try {
      const [title, note, text, address] = find(input(request, { [name]: check })[name]!)
      return reply.send(
        page(
          title,
          `<small>${escaped(note)}</small>
  <p style="white-space: pre-wrap; overflow-wrap: anywhere">${escaped(text)}</p>
  <p><a href="/#/pages/${address}">在 Tessaly 中打开</a></p>`,
        ),
      )
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      return reply.code(404).send(page(error.message, '<p><a href="/">打开 Tessaly</a></p>'))
    }
  })
}
