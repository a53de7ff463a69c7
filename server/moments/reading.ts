import type { Database } from 'libsql'
import { Refusal } from '../base/answers'
import { first } from '../base/sql'
import { blockerIds, friendIds, isBlocked, isFriend, unseenAuthors } from '../im/rights'

export interface MomentRow {
  id: number
  authorId: string
  content: string
  /** a list as JSON */
  media: string
  time: number
}

/** A post is for its author and the author's friends, unless the author has blocked them. */
export const mayRead = (db: Database, reader: string, authorId: string) =>
  reader === authorId || (isFriend(db, authorId, reader) && !isBlocked(db, authorId, reader))

/** For others it is as if it weren't there. */
export function findMoment(db: Database, reader: string, id: number): MomentRow {
  const row = first<MomentRow>(db, 'SELECT * FROM moment WHERE id = ?', id)
  if (!row || !mayRead(db, reader, row.authorId)) throw new Refusal(404, '动态已不存在')
  return row
}

/** Whose posts the feeds of `reader` show. */
export function feedAuthors(db: Database, reader: string) {
  const hidden = new Set([...unseenAuthors(db, reader), ...blockerIds(db, reader)])
  return [reader, ...friendIds(db, reader).filter((id) => !hidden.has(id))]
}
