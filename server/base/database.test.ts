import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { afterCommit, openDatabase, transaction } from './database'
import { type Step, updateTables } from './tables'

const folder = mkdtempSync(join(tmpdir(), 'database-'))
afterAll(() => rmSync(folder, { recursive: true }))

/** The rows of the table `pet` after a start with these steps. */
function start(...tables: Step[]) {
  const { db, close } = openDatabase(folder)
  try {
    updateTables(db, [
      { name: 'home', tables: ['CREATE TABLE home (pet TEXT)'] },
      { name: 'pets', tables },
    ])
    return db.prepare('SELECT * FROM pet').all()
  } finally {
    close()
  }
}

test('new and old databases go through the same steps, once each, and people keep their data', () => {
  const create = 'CREATE TABLE pet (name TEXT)'
  const tom: Step = (db) => void db.exec(`INSERT INTO pet VALUES ('Tom')`)
  const colour = `ALTER TABLE pet ADD COLUMN colour TEXT DEFAULT 'grey'`
  expect(start(create)).toEqual([])
  expect(start(create, tom)).toEqual([{ name: 'Tom' }])
  expect(start(create, tom, colour)).toEqual([{ name: 'Tom', colour: 'grey' }])
  expect(start(create, tom, colour)).toHaveLength(1)

  expect(() => start(create, tom, colour, 'DELETE FROM pet', 'nonsense')).toThrow()
  expect(start(create, tom, colour)).toHaveLength(1)
  expect(() => start(create)).toThrow('更高版本')
})

test('a transaction that would wait changes nothing', () => {
  const { db, close } = openDatabase(folder)
  const slow = async () => {
    db.exec('DELETE FROM pet')
    await Promise.resolve()
  }
  expect(() => transaction(db, slow)).toThrow(TypeError)
  expect(db.prepare('SELECT * FROM pet').all()).toHaveLength(1)
  close()
})

test('when the database ends a transaction by itself, nobody hears of a part that came after it', () => {
  const { db, close } = openDatabase(folder)
  db.exec('CREATE UNIQUE INDEX petName ON pet (name)')
  const add = (name: string) => () => {
    // As a full disk may, this takes back everything, and not just its own part.
    db.exec(`INSERT OR ROLLBACK INTO pet (name) VALUES ('${name}')`)
    afterCommit(() => told.push(name))
  }
  const told: string[] = []
  const addAll = () => {
    for (const name of ['Ann', 'Tom', 'Bea']) {
      try {
        transaction(db, add(name))
      } catch {
        // The others may still come.
      }
    }
  }
  expect(() => transaction(db, addAll)).toThrow()
  expect(told).toEqual([])
  expect(db.prepare('SELECT name FROM pet').all()).toEqual([{ name: 'Tom' }])
  close()
})
