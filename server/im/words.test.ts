/*
 * Checks the word index against plain substring search: each piece of one to four characters of
 * each sample text must find just the texts that contain it, apart from capitals. A second test
 * drops the index from a test server's database and expects the table update to build it again
 * from the stored messages.
 */
import Database from 'libsql'
import { expect, test } from 'vitest'
import { updateTables } from '../base/tables'
import { all, run } from '../base/sql'
import { imTables } from '.'
import { testServer } from './testServer'
import { addWords, createWords, having, phrase } from './words'

const texts = [
  '今天晚上一起去吃火锅吧，七点！',
  'Meet me at 7:30 "sharp" -- OK?',
  '👨‍👩‍👧 一家人 ❤️',
  'a*b (c) NEAR/2 x^y 100%_\\',
  'ΟΔΟΣΑ straße É',
  '两行\n字\t和  空格',
]

/**
 * Only A to Z are folded here; that agrees with the index because no other letter occurs in the
 * samples in both cases.
 */
const small = (text: string) => text.replace(/[A-Z]/g, (letter) => letter.toLowerCase())

test('finds any piece of any text, whatever it is made of, and nothing else', () => {
  const db = new Database(':memory:')
  db.exec('CREATE TABLE message (uid INTEGER PRIMARY KEY, text TEXT)')
  createWords(db)
  for (const [i, text] of texts.entries()) addWords(db, i, text)
  const found = (piece: string) =>
    all<{ rowid: number }>(db, having('?'), phrase(piece)).map((row) => texts[row.rowid])
  for (const text of texts) {
    const characters = [...text]
    for (let from = 0; from < characters.length; from++) {
      for (let to = from + 1; to <= Math.min(from + 4, characters.length); to++) {
        const piece = characters.slice(from, to).join('')
        expect([piece, found(piece)]).toEqual([
          piece,
          texts.filter((one) => small(one).includes(small(piece))),
        ])
      }
    }
  }
  expect(found('MEET ME')).toEqual([texts[1]])
  expect(['火锅店', '吧七', 'sharps', '7 30'].flatMap(found)).toEqual([])

  // Only so much of a keyword counts: whole pages of it would keep the server for seconds.
  const long = '春'.repeat(50)
  addWords(db, texts.push(long) - 1, long)
  // The first keyword is cut to its 50 leading 春 and so matches; the second has 49 of them and
  // then 晚, exactly 50, so 晚 still counts and nothing is found.
  expect([found(`${long}晚`), found(`${long.slice(1)}晚`)]).toEqual([[long], []])
})

test('messages from before there was an index are found', () => {
  const { db, im } = testServer('an', 'bo')
  im.send('bo', { type: 0, target: 'an', line: 0 }, { type: 1, searchableContent: '老地方见' })
  db.exec('DROP TABLE words')
  run(db, `UPDATE step SET done = 2 WHERE owner = 'messages'`)
  updateTables(db, imTables)
  expect(im.act('an').searchConversation('地方', [0], [0])).toHaveLength(1)
})
