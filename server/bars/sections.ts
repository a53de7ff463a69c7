import type { Database } from 'libsql'
import type { Section } from '../../src/api'
import { Refusal, ok } from '../base/answers'
import { type Check, name, upTo, whole } from '../base/checks'
import { input } from '../base/input'
import { ownPicture } from '../base/ownPicture'
import { all, first, run } from '../base/sql'
import type { Feature } from '../context'
import { once } from '../repeats'
import { findBar } from './forums'

/** A sign such as "📝", or a picture: an address elsewhere would hear of everybody who sees it. */
const icon: Check<string> = (value) => {
  const given = upTo(200)(value)
  return given.includes('/') ? ownPicture(given) : given
}

const fields = { bbsId: whole, name: name(20), icon }

/** What a bar's topics are filed under. Only the bar's creator makes and changes them. */
export const sections: Feature = {
  name: 'barSections',
  tables: [
    `CREATE TABLE barSection (
      id INTEGER PRIMARY KEY AUTOINCREMENT, barId INTEGER NOT NULL, name TEXT NOT NULL, icon TEXT NOT NULL
    );
    CREATE INDEX sectionOfBar ON barSection(barId)`,
  ],

  serve(app, { db }) {
    app.get('/bbs/module/list', (request) => {
      const { bbsId } = input(request, { bbsId: whole })
      const sql =
        'SELECT CAST(id AS TEXT) AS id, name, icon FROM barSection WHERE barId = ? ORDER BY barSection.id'
      return ok(all<Section>(db, sql, bbsId))
    })

    app.post('/bbs/module/create', (request) => {
      const made = input(request, fields)
      return ok(once(db, request, () => addSection(db, request.me, made)))
    })

    app.post('/bbs/module/edit', (request) => {
      const { id, bbsId, name, icon } = input(request, { id: whole, ...fields })
      mustManage(db, request.me, bbsId)
      if (!isSectionOf(db, bbsId, id)) throw new Refusal(404, '板块不存在')
      run(db, 'UPDATE barSection SET name = ?, icon = ? WHERE id = ?', name.trim(), icon, id)
      return ok(true)
    })
  },
}

export function addSection(
  db: Database,
  me: string,
  { bbsId, name, icon }: { bbsId: number; name: string; icon: string },
) {
  mustManage(db, me, bbsId)
  run(db, 'INSERT INTO barSection (barId, name, icon) VALUES (?, ?, ?)', bbsId, name.trim(), icon)
  return true
}

function mustManage(db: Database, me: string, barId: number) {
  if (findBar(db, barId).creatorId !== me) throw new Refusal(403, '只有吧主可以管理板块')
}

export const isSectionOf = (db: Database, barId: number, id: number) =>
  !!first(db, 'SELECT 1 FROM barSection WHERE id = ? AND barId = ?', id, barId)
