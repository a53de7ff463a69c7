import { authorOf } from '../accounts/author'
import { whole } from '../base/checks'
import { servePage, type Shown } from '../base/sharePage'
import type { Feature } from '../context'
import { findTopic } from './findTopic'
import { findBar } from './forums'

/** What somebody without the app sees of a topic or a bar that was passed on to them. */
export const sharePages: Feature = {
  name: 'barPages',
  serve(app, { db }) {
    servePage(app, '/share/topic.html', 'topicId', whole, (id) => {
      const { title, content, authorId, barId } = findTopic(db, id)
      const from = `${authorOf(db, authorId).displayName} · ${findBar(db, barId).name}吧`
      return [title, from, content, `bar/BarDetail?topicId=${id}`]
    })

    const bar = (id: number): Shown => {
      const { name, intro, rules } = findBar(db, id)
      return [name, '贴吧', [intro, rules].filter(Boolean).join('\n\n'), `bar/BarHome?id=${id}`]
    }
    servePage(app, '/share/bar.html', 'barId', whole, bar)
    servePage(app, '/bar.html', 'BarID', whole, bar)
  },
}
