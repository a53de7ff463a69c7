import type { Database } from 'libsql'
import type { Toggled } from '../src/api'
import { allIds, first, run } from './base/sql'
import type { Tables } from './base/tables'

/** What can be liked; each kind has ids of its own. A later feature adds its kind. */
type Kind = 'review' | 'topic' | 'floor' | 'moment'

/** All likes, so that a person's totals hold those of every feature. */
export const likes: Tables = {
  name: 'likes',
  tables: [
    // `ownerId` is who gets the like; "" when nobody may know
    `CREATE TABLE liked (
      kind TEXT NOT NULL, id TEXT NOT NULL, userId TEXT NOT NULL, ownerId TEXT NOT NULL, time INTEGER NOT NULL,
      PRIMARY KEY (kind, id, userId)
    ) WITHOUT ROWID;
    CREATE INDEX likedByUser ON liked(userId);
    CREATE INDEX likedOfOwner ON liked(ownerId)`,
  ],
}

export function toggleLike(db: Database, userId: string, kind: Kind, id: string, ownerId: string): Toggled {
  const { on } = likesOf(db, userId, kind, id)
  if (on) run(db, 'DELETE FROM liked WHERE kind = ? AND id = ? AND userId = ?', kind, id, userId)
  else run(db, 'INSERT INTO liked VALUES (?, ?, ?, ?, ?)', kind, id, userId, ownerId, Date.now())
  return likesOf(db, userId, kind, id)
}

/** Whether the user likes it, and how many people do. */
export function likesOf(db: Database, userId: string, kind: Kind, id: string): Toggled {
  const sql =
    'SELECT count(*) AS count, ifnull(sum(userId = ?), 0) AS mine FROM liked WHERE kind = ? AND id = ?'
  const { count, mine } = first<{ count: number; mine: number }>(db, sql, userId, kind, id)!
  return { on: !!mine, count }
}

/** Who likes it, the newest first. */
export function likerIds(db: Database, kind: Kind, id: string) {
  return allIds(
    db,
    'SELECT userId AS id FROM liked WHERE kind = ? AND id = ? ORDER BY time DESC, userId',
    kind,
    id,
  )
}

/** How much somebody liked, and how often they were liked. */
export function likeCounts(db: Database, userId: string) {
  const sql = `SELECT (SELECT count(*) FROM liked WHERE userId = ?1) AS given,
    (SELECT count(*) FROM liked WHERE ownerId = ?1) AS received`
  return first<{ given: number; received: number }>(db, sql, userId)!
}

export function forgetLikes(db: Database, kind: Kind, id: string) {
  run(db, 'DELETE FROM liked WHERE kind = ? AND id = ?', kind, id)
}
