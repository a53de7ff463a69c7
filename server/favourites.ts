import { createHash } from 'node:crypto'
import type { Database } from 'libsql'
import type { FavouriteRecord } from '../src/api/favourites'
import { ok } from './base/answers'
import { text, whole } from './base/checks'
import { input } from './base/input'
import { first, run } from './base/sql'
import type { Feature } from './context'

/** What people keep for themselves. */
export const favourites: Feature = {
  name: 'favourites',
  tables: [
    `CREATE TABLE favourite (
       id INTEGER PRIMARY KEY,
       userId TEXT NOT NULL,
       kind TEXT NOT NULL,
       target TEXT NOT NULL,
       record TEXT NOT NULL,
       time INTEGER NOT NULL,
       UNIQUE (userId, kind, target)
     )`,
    'CREATE INDEX favouriteOfTarget ON favourite(kind, target)',
  ],

  serve(app, { db }) {
    app.post('/fav/add', (request) => {
      const record: FavouriteRecord = input(request, {
        messageUid: text,
        type: whole,
        convType: whole,
        convTarget: text,
        convLine: whole,
        origin: text,
        sender: text,
        title: text,
        url: text,
        thumbUrl: text,
        data: text,
      })
      const keep = (kind: string, target: string) =>
        ok({ id: keepFavourite(db, request.me, kind, target, record) })
      if (Number(record.messageUid) > 0) return keep('message', record.messageUid)
      const [, kind, id] = POST_PAGE.exec(record.url) ?? []
      // A chat record that was only made to be kept has no uid yet.
      return kind ? keep(kind, id!) : keep('message', digest(record))
    })

    app.post('/fav/del/:id', (request) => {
      const { id } = input(request, { id: whole })
      run(db, 'DELETE FROM favourite WHERE id = ? AND userId = ?', id, request.me)
      return ok()
    })
  },

  forget(db, userId) {
    run(db, 'DELETE FROM favourite WHERE userId = ?', userId)
  },
}

/** What a post is kept as: the page that others see of it. */
const POST_PAGE = /\/share\/(topic|moment)\.html\?\1Id=(\d+)$/

const digest = (record: object) => createHash('sha256').update(JSON.stringify(record)).digest('base64url')

/** Keeps something once for each user, and answers the favourite's id. `kind` tells what `target` is the id of. */
function keepFavourite(db: Database, userId: string, kind: string, target: string, record: object) {
  return first<{ id: number }>(
    db,
    `INSERT INTO favourite (userId, kind, target, record, time) VALUES (?, ?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET record = excluded.record RETURNING id`,
    userId,
    kind,
    target,
    JSON.stringify(record),
    Date.now(),
  )!.id
}

/** The user's favourite of something, if it is one, and how many people keep it. */
export function favouriteOf(db: Database, userId: string, kind: string, target: string) {
  const sql = `SELECT count(*) AS count, max(CASE WHEN userId = ? THEN id END) AS id
    FROM favourite WHERE kind = ? AND target = ?`
  return first<{ count: number; id: number | null }>(db, sql, userId, kind, target)!
}
