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
      // A chat record that was only made to be kept has no uid yet.
      const target = Number(record.messageUid) > 0 ? record.messageUid : digest(record)
      return ok({ id: keepFavourite(db, request.me, 'message', target, record) })
    })
  },
}

export function forgetFavourites(db: Database, userId: string) {
  run(db, 'DELETE FROM favourite WHERE userId = ?', userId)
}

const digest = (record: object) => createHash('sha256').update(JSON.stringify(record)).digest('base64url')

/** Keeps something once for each user, and answers the favourite's id. `kind` tells what `target` is the id of. */
export function keepFavourite(db: Database, userId: string, kind: string, target: string, record: object) {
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
