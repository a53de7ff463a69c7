import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { extname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Database } from 'libsql'
import { openDatabase } from '../base/database'
import { all, run } from '../base/sql'
import type { Tables } from '../base/tables'

const here = fileURLToPath(new URL('.', import.meta.url))

/** What a scene is made of, in short: its files and the tables that they fill. */
function recipe(owners: readonly Tables[]) {
  const names = readdirSync(here, { recursive: true, encoding: 'utf8' }).filter((name) => extname(name))
  const files = names.map((name) => readFileSync(join(here, name), 'latin1'))
  const steps = owners.flatMap(({ tables = [] }) => tables.map(String))
  return createHash('sha256')
    .update([...files, ...steps].join('\n'))
    .digest('hex')
}

/**
 * For development: a scene that has changed since it filled `folder` fills it anew, and whoever was signed in stays so.
 */
export function followScene(folder: string, owners: readonly Tables[]) {
  const note = join(folder, 'recipe')
  const now = recipe(owners)
  const changed = existsSync(note) && readFileSync(note, 'utf8') !== now
  const signIns = changed ? signInsOf(folder) : []
  return {
    changed,
    filled(db: Database) {
      for (const row of signIns) {
        const columns = Object.keys(row)
        const people = `SELECT 1 FROM user WHERE id = ?`
        run(
          db,
          `INSERT INTO session (${columns}) SELECT ${columns.map(() => '?')} WHERE EXISTS (${people})`,
          ...Object.values(row),
          row.userId!,
        )
      }
      writeFileSync(note, now)
    },
  }
}

function signInsOf(folder: string) {
  const { db, close } = openDatabase(folder)
  try {
    return all<Record<string, string | number>>(db, 'SELECT * FROM session')
  } finally {
    close()
  }
}
