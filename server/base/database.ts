import { mkdirSync, readdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'libsql'
import { CannotStart } from './cannotStart'

const FILE = 'tessaly.db'
const LOCK = 'in-use'

/** Opens the database in `folder`, which is made when it isn't there. `fresh` deletes what the folder held. */
export function openDatabase(folder: string, fresh = false) {
  const file = join(folder, FILE)
  let release = () => {}
  try {
    mkdirSync(folder, { recursive: true })
    release = lock(folder)
    if (fresh) empty(folder)
    const db = open(file)
    const close = () => {
      db.pragma('wal_checkpoint(TRUNCATE)')
      db.close()
      release()
    }
    return { db, close }
  } catch (error) {
    release()
    throw explained(error, folder, file)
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
    held.exec('COMMIT')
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

function codeOf(error: unknown) {
  return String((error as { code?: string }).code)
}

function explained(error: unknown, folder: string, file: string) {
  if (error instanceof CannotStart) return error
  const code = codeOf(error)
  if (code.startsWith('SQLITE_BUSY')) {
    return new CannotStart(
      `数据文件夹 ${folder} 正被另一个运行中的 Tessaly 使用。请先停掉它，或用 --data 换一个文件夹。`,
    )
  }
  if (code.startsWith('SQLITE_CORRUPT') || code.startsWith('SQLITE_NOTADB')) {
    return new CannotStart(`数据文件 ${file} 已损坏，未作改动。请换回备份，或用 --fresh 清空后重新开始。`)
  }
  return new CannotStart(
    `数据文件夹 ${folder} 无法写入（${code}）。请检查它的权限，或用 --data 换一个文件夹。`,
  )
}

let depth = 0
const waiting: (() => void)[] = []

/**
 * All of `work` or nothing of it. Inside another transaction it is a part of that one. Work that waits is refused:
 * what came after its first `await` would stand outside.
 */
export function transaction<T>(db: Database.Database, work: () => T): T {
  const nested = db.inTransaction
  const name = `part${++depth}`
  const before = waiting.length
  db.exec(nested ? `SAVEPOINT ${name}` : 'BEGIN IMMEDIATE')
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
