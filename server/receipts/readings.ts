import type { Database } from 'libsql'
import type { Reader, ReadState } from '../../src/api/receipts'
import { Refusal } from '../base/answers'
import { all, first } from '../base/sql'
import type { Step } from '../base/tables'
import { keepsReadsPrivate } from '../im/operations/conversations'
import { ofUser } from '../im/operations/history'
import { blockedIds, isBlocked } from '../im/rights'

/** Takes from how far people have read each conversation what was read without a report. */
export function readAsFarAsKnown(db: Database) {
  db.exec(`
    INSERT INTO readUpTo SELECT c.target, c.userId, max(m.timestamp)
      FROM conversation c JOIN copy ON copy.conversation = c.id JOIN message m USING (uid)
      WHERE c.type = 0 AND m.sender = c.target AND m.uid <= c.readUid GROUP BY c.id
      ON CONFLICT DO UPDATE SET time = max(time, excluded.time);
    INSERT OR IGNORE INTO groupReading SELECT m.sender, m.uid, c.userId, m.timestamp
      FROM conversation c JOIN copy ON copy.conversation = c.id JOIN message m USING (uid)
      WHERE c.type = 1 AND m.sender <> c.userId AND m.uid <= c.readUid`)
}

export const readingTables: Step[] = [
  `CREATE TABLE readUpTo (
     author TEXT NOT NULL,
     reader TEXT NOT NULL,
     time INTEGER NOT NULL,
     PRIMARY KEY (author, reader)
   ) WITHOUT ROWID;
   CREATE TABLE groupReading (
     author TEXT NOT NULL,
     uid INTEGER NOT NULL,
     reader TEXT NOT NULL,
     time INTEGER NOT NULL,
     PRIMARY KEY (author, uid, reader)
   ) WITHOUT ROWID`,
  readAsFarAsKnown,
]

/**
 * Somebody has read what `author` wrote to them, up to a time. Answers the time of the newest message that this is
 * true of, when it is news.
 */
export function readSingle(db: Database, reader: string, author: string, upTo: number) {
  if (keepsReadsPrivate(db, reader) || isBlocked(db, reader, author)) return undefined
  const message = first<{ timestamp: number }>(
    db,
    `SELECT m.timestamp FROM conversation c JOIN copy ON copy.conversation = c.id JOIN message m USING (uid)
     WHERE c.userId = ?1 AND c.target = ?2 AND c.type = 0 AND c.line = 0 AND copy.gone = 0 AND m.sender = ?2
       AND m.timestamp <= ?3
     ORDER BY copy.uid DESC LIMIT 1`,
    reader,
    author,
    upTo,
  )
  return (
    message &&
    first<{ time: number }>(
      db,
      `INSERT INTO readUpTo VALUES (?, ?, ?)
       ON CONFLICT DO UPDATE SET time = excluded.time WHERE excluded.time > time RETURNING time`,
      author,
      reader,
      message.timestamp,
    )?.time
  )
}

export interface Count {
  author: string
  uid: number
  count: number
}

/**
 * Somebody has read these messages of groups. Answers the new counts of those of which it is news. Of those whom the
 * reader has blocked nobody learns it: they could ask again and again, and would see when the reader is there.
 */
export function readInGroup(db: Database, reader: string, uids: number[], time: number): Count[] {
  if (keepsReadsPrivate(db, reader)) return []
  return all<{ author: string; uid: number }>(
    db,
    `INSERT OR IGNORE INTO groupReading SELECT m.sender, m.uid, ?1, ?3 FROM ${ofUser}
     WHERE m.uid IN (SELECT value FROM json_each(?2)) AND m.type = 1 AND m.sender <> ?1
       AND m.sender NOT IN (SELECT value FROM json_each(?4))
     RETURNING author, uid`,
    reader,
    JSON.stringify(uids),
    time,
    JSON.stringify(blockedIds(db, reader)),
  ).map(({ author, uid }) => ({ author, uid, count: countOf(db, author, uid) }))
}

const countOf = (db: Database, author: string, uid: number) =>
  first<{ count: number }>(
    db,
    'SELECT count(*) AS count FROM groupReading WHERE author = ? AND uid = ?',
    author,
    uid,
  )!.count

/** A phone is told the counts of so many messages; of older ones it shows none. */
const TOLD = 500

export function readState(db: Database, author: string): ReadState {
  const reads = all<{ reader: string; time: number }>(
    db,
    'SELECT reader, time FROM readUpTo WHERE author = ?',
    author,
  )
  const counts = all<{ uid: number; count: number }>(
    db,
    'SELECT uid, count(*) AS count FROM groupReading WHERE author = ? GROUP BY uid ORDER BY uid DESC LIMIT ?',
    author,
    TOLD,
  )
  return {
    reads: Object.fromEntries(reads.map(({ reader, time }) => [reader, time])),
    counts: Object.fromEntries(counts.map(({ uid, count }) => [uidText(uid), count])),
    since: String(counts.length < TOLD ? 0 : counts.at(-1)!.uid),
  }
}

/** Who has read a message: for its author alone. */
export function readersOf(db: Database, me: string, uid: number): Reader[] {
  const message = first<{ sender: string; target: string }>(
    db,
    'SELECT sender, target FROM message WHERE uid = ?',
    uid,
  )
  if (message?.sender !== me) throw new Refusal(403, '只能查看自己发出的消息')
  return all<Reader>(
    db,
    `SELECT user.id AS userId, ifnull(nullif(alias, ''), displayName) AS displayName, portrait, time AS readTime
     FROM groupReading JOIN user ON user.id = reader LEFT JOIN member ON groupId = ? AND memberId = reader
     WHERE author = ? AND uid = ? ORDER BY time DESC, reader`,
    message.target,
    me,
    uid,
  )
}

const HALF = 2 ** 32

/** A uid in its two halves, each as a signed number. */
export const uidText = (uid: number) => `${Math.floor(uid / HALF)}-${uid | 0}`

/** NaN for what isn't a uid text. */
export function uidFrom(text: string) {
  const [, high = NaN, low = NaN] = /^(\d+)-(-?\d+)$/.exec(text) ?? []
  return Number(high) * HALF + (Number(low) >>> 0)
}
