import type { FastifyInstance } from 'fastify'
import { authorOf } from '../accounts/author'
import { Refusal } from '../base/answers'
import { whole } from '../base/checks'
import { escaped, page } from '../base/page'
import { input } from '../base/input'
import { open } from '../base/signedIn'
import type { Feature } from '../context'
import { findTopic } from './findTopic'
import { findBar } from './forums'

/** What somebody without the app sees of a topic or a bar that was passed on to them. */
export const sharePages: Feature = {
  name: 'barPages',
  serve(app, { db }) {
    servePage(app, '/share/topic.html', 'topicId', (id) => {
      const { title, content, authorId, barId } = findTopic(db, id)
      const from = `${authorOf(db, authorId).displayName} · ${findBar(db, barId).name}吧`
      return [title, from, content, `BarDetail?topicId=${id}`]
    })

    const bar = (id: number): Shown => {
      const { name, intro, rules } = findBar(db, id)
      return [name, '贴吧', [intro, rules].filter(Boolean).join('\n\n'), `BarHome?id=${id}`]
    }
    servePage(app, '/share/bar.html', 'barId', bar)
    servePage(app, '/bar.html', 'BarID', bar)
  },
}

type Shown = [title: string, note: string, text: string, address: string]

function servePage(app: FastifyInstance, path: string, name: string, find: (id: number) => Shown) {
  app.get(path, open, (request, reply) => {
    reply.type('text/html; charset=utf-8')
    try {
      const [title, note, text, address] = find(input(request, { [name]: whole })[name]!)
      return reply.send(
        page(
          title,
          `<small>${escaped(note)}</small>
  <p style="white-space: pre-wrap; overflow-wrap: anywhere">${escaped(text)}</p>
  <p><a href="/#/pages/bar/${address}">在 Tessaly 中打开</a></p>`,
        ),
      )
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      return reply.code(404).send(page(error.message, '<p><a href="/">打开 Tessaly</a></p>'))
    }
  })
}
