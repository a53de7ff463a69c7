import type { Database } from 'libsql'
import { CannotStart } from './cannotStart'
import { transaction } from './database'
import { first, run } from './sql'

/** SQL, or what SQL alone can't do. People's data has been through it: a step stays as it is. */
export type Step = string | ((db: Database) => void)

/** Tables and whose they are. The steps only grow: the first creates, later ones change. */
export interface Tables {
  /** never changes: the database remembers by it how far the steps have come */
  name: string
  tables?: readonly Step[]
}

/** Takes a database, new or old, through the steps that it hasn't seen: all of them or none. */
export function updateTables(db: Database, owners: readonly Tables[]) {
  transaction(db, () => {
    db.exec('CREATE TABLE IF NOT EXISTS step (owner TEXT PRIMARY KEY, done INTEGER NOT NULL)')
    for (const { name, tables = [] } of owners) {
      const done = first<{ done: number }>(db, 'SELECT done FROM step WHERE owner = ?', name)?.done ?? 0
      if (done > tables.length) {
        throw new CannotStart(
          '这些数据来自更高版本的 Tessaly，未作改动。请更新程序，或用 npm start -- --data 文件夹 换一个地方。',
        )
      }
      for (const step of tables.slice(done)) {
        if (typeof step === 'string') db.exec(step)
        else step(db)
      }
      run(db, 'INSERT OR REPLACE INTO step VALUES (?, ?)', name, tables.length)
    }
  })
}
