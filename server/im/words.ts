import type { Database } from 'libsql'
import { all, run } from '../base/sql'

/**
 * Finding any piece of any text: the index has each character as a word of its own, by its number and without regard
 * to capitals, and what is looked for is a phrase.
 */
function words(text: string) {
  let numbers = ''
  for (const character of text) numbers += `${character.toLowerCase().codePointAt(0)!.toString(36)} `
  return numbers
}

/** The uids of messages that have a phrase in them. */
export const having = (phrase: string) => `SELECT rowid FROM words WHERE words MATCH ${phrase}`

/** Of a keyword the first 50 characters count: the more there are, the longer a search takes. */
export const phrase = (keyword: string) => `"${words(/^.{0,50}/su.exec(keyword)![0])}"`

export function addWords(db: Database, uid: number, text: string) {
  if (text) run(db, 'INSERT INTO words (rowid, text) VALUES (?, ?)', uid, words(text))
}

export function removeWords(db: Database, uid: number) {
  run(db, 'DELETE FROM words WHERE rowid = ?', uid)
}

export function createWords(db: Database) {
  db.exec(
    `CREATE VIRTUAL TABLE words USING fts5 (text, content = '', contentless_delete = 1, tokenize = 'ascii')`,
  )
  const some = 'SELECT uid, text FROM message WHERE uid > ? ORDER BY uid LIMIT 10000'
  let last = 0
  for (;;) {
    const found = all<{ uid: number; text: string }>(db, some, last)
    if (!found.length) return
    for (const { uid, text } of found) addWords(db, uid, text)
    last = found.at(-1)!.uid
  }
}
