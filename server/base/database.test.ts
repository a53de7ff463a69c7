import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { openDatabase, setVersion, versionOf } from './database'

const folder = mkdtempSync(join(tmpdir(), 'database-'))
afterAll(() => rmSync(folder, { recursive: true }))

/** The rows of the table `pet` after a start with these steps. */
function start(...steps: string[]) {
  const { db, close } = openDatabase(folder, false, steps)
  try {
    if (!versionOf(db)) {
      db.exec('CREATE TABLE pet (name TEXT)')
      setVersion(db, steps)
    }
    return db.prepare('SELECT * FROM pet').all()
  } finally {
    close()
  }
}

test('people keep their data when tables change', () => {
  const once = `INSERT INTO pet VALUES ('Tom')`
  const colour = `ALTER TABLE pet ADD COLUMN colour TEXT DEFAULT 'grey'`
  expect(start(once)).toEqual([]) // a new database has the present tables
  expect(start(once, once)).toEqual([{ name: 'Tom' }])
  expect(start(once, once, colour)).toEqual([{ name: 'Tom', colour: 'grey' }])
  expect(start(once, once, colour)).toHaveLength(1)

  expect(() => start(once, once, colour, 'DELETE FROM pet', 'nonsense')).toThrow()
  expect(start(once, once, colour)).toHaveLength(1)
  expect(() => start(once)).toThrow('更高版本')
})
