import { existsSync, mkdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'libsql'
import { CannotStart } from './cannotStart'

const FILE = 'tessaly.db'

/** Opens the database in `folder`, which is made when it isn't there. `fresh` deletes what the folder held. */
export function openDatabase(folder: string, fresh = false): Database.Database {
  const file = join(folder, FILE)
  try {
    mkdirSync(folder, { recursive: true })
    if (fresh) erase(folder, file)
    return open(file)
  } catch (error) {
    throw explained(error, folder, file)
  }
}

function open(file: string) {
  const db = new Database(file)
  try {
    // The IM server counts changes in memory: one process alone may write to this file.
    db.pragma('locking_mode = EXCLUSIVE')
    db.pragma('journal_mode = WAL')
    db.exec('BEGIN IMMEDIATE; COMMIT')
    const [found] = db.pragma('quick_check(1)') as { quick_check: string }[]
    if (found?.quick_check !== 'ok') throw Object.assign(new Error('damaged'), { code: 'SQLITE_CORRUPT' })
    db.pragma('synchronous = NORMAL')
    return db
  } catch (error) {
    db.close()
    throw error
  }
}

function erase(folder: string, file: string) {
  if (!existsSync(file)) return
  try {
    open(file).close()
  } catch (error) {
    if (codeOf(error).startsWith('SQLITE_BUSY')) throw error
  }
  rmSync(folder, { recursive: true })
  mkdirSync(folder)
}

function codeOf(error: unknown) {
  return String((error as { code?: string }).code)
}

function explained(error: unknown, folder: string, file: string) {
  const code = codeOf(error)
  if (code.startsWith('SQLITE_BUSY')) {
    return new CannotStart(
      `数据文件夹 ${folder} 正被另一个运行中的 Tessaly 使用。请先停掉它，或用 --data 换一个文件夹。`,
    )
  }
  if (code.startsWith('SQLITE_CORRUPT') || code.startsWith('SQLITE_NOTADB')) {
    return new CannotStart(`数据文件 ${file} 已损坏，没有改动它。请换回备份，或用 --fresh 清空后重新开始。`)
  }
  return new CannotStart(
    `数据文件夹 ${folder} 无法写入（${code}）。请检查它的权限，或用 --data 换一个文件夹。`,
  )
}

let depth = 0
const waiting: (() => void)[] = []

/** All of `work` or nothing of it. Inside another transaction it is a part of that one. */
export function transaction<T>(db: Database.Database, work: () => T): T {
  const nested = db.inTransaction
  const name = `part${++depth}`
  const before = waiting.length
  db.exec(nested ? `SAVEPOINT ${name}` : 'BEGIN IMMEDIATE')
  let result: T
  try {
    result = work()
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
