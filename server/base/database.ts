import { accessSync, constants, mkdirSync, readdirSync, rmSync, statSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'libsql'

const FILE = 'tessaly.db'
const LOCK = 'in-use'

/** Opens the database in `folder`, which is made when it isn't there. `fresh` deletes what the folder held. */
export function openDatabase(folder: string, fresh = false) {
  const file = join(folder, FILE)
  mkdirSync(folder, { recursive: true })
  for (const name of ['', ...readdirSync(folder)]) accessSync(join(folder, name), constants.W_OK)
  const release = lock(folder)
  try {
    if (fresh) empty(folder)
    const db = open(file)
    const { ino } = statSync(file)
    return {
      db,
      /** Without it nothing would last that is still confirmed. */
      isThere: () => statSync(file, { throwIfNoEntry: false })?.ino === ino,
      close() {
        try {
          db.pragma('wal_checkpoint(TRUNCATE)')
        } catch {
          // On a full disk, the next start does it.
        }
        db.close()
        release()
      },
    }
  } catch (error) {
    release()
    throw error
  }
}

/**
 * The IM server counts changes in memory, so one process alone may write. An open transaction on a file of its
 * own keeps others out, and ends with the process however that ends.
 */
function lock(folder: string) {
  const held = new Database(join(folder, LOCK))
  held.exec('BEGIN EXCLUSIVE')
  return () => {
    held.exec('ROLLBACK')
    held.close()
  }
}

function empty(folder: string) {
  for (const name of readdirSync(folder)) {
    if (!name.startsWith(LOCK)) rmSync(join(folder, name), { recursive: true })
  }
}

function open(file: string) {
  const db = new Database(file)
  try {
    db.pragma('journal_mode = WAL')
    // What was confirmed outlasts a power cut.
    db.pragma('synchronous = FULL')
    const [found] = db.pragma('quick_check(1)') as { quick_check: string }[]
    if (found?.quick_check !== 'ok') throw Object.assign(new Error('damaged'), { code: 'SQLITE_CORRUPT' })
    return db
  } catch (error) {
    db.close()
    throw error
  }
}

let depth = 0
const waiting: (() => void)[] = []

/**
 * All of `work` or nothing of it. Inside another transaction it is a part of that one. Work that waits is refused:
 * what came after its first `await` would stand outside.
 */
export function transaction<T>(db: Database.Database, work: () => T): T {
  const nested = db.inTransaction
  // A full disk can end all of it at once. What came now would stand alone, and tell of what is gone.
  if (depth && !nested) throw new Error('the transaction around this one has ended')
  const name = `part${depth}`
  const before = waiting.length
  db.exec(nested ? `SAVEPOINT ${name}` : 'BEGIN IMMEDIATE')
  depth++
  let result: T
  try {
    result = work()
    if (result instanceof Promise) throw new TypeError("a transaction can't wait")
    db.exec(nested ? `RELEASE ${name}` : 'COMMIT')
  } catch (error) {
    waiting.length = before
    if (db.inTransaction) db.exec(nested ? `ROLLBACK TO ${name}; RELEASE ${name}` : 'ROLLBACK')
    throw error
  } finally {
    depth--
  }
  if (!db.inTransaction) for (const next of waiting.splice(0)) next()
  return result
}

/** Runs `next` when the present transaction holds, and never if it is taken back. */
export function afterCommit(next: () => void) {
  waiting.push(next)
}
