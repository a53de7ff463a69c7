import type { Database } from 'libsql'

type Value = string | number | null
type Statement = ReturnType<Database['prepare']>

const prepared = new WeakMap<Database, Map<string, Statement>>()

/** Each text is prepared once per database. */
function statement(db: Database, sql: string): Statement {
  let known = prepared.get(db)
  if (!known) prepared.set(db, (known = new Map()))
  let found = known.get(sql)
  if (!found) known.set(sql, (found = db.prepare(sql)))
  return found
}

/** The database library ends the whole process when it is handed anything else. */
function checked(values: Value[]) {
  for (const value of values) {
    if (value !== null && typeof value !== 'string' && typeof value !== 'number') {
      throw new TypeError(`a ${typeof value} can't be stored`)
    }
  }
  return values
}

export function all<T>(db: Database, sql: string, ...values: Value[]): T[] {
  return statement(db, sql).all(checked(values)) as T[]
}

export function first<T>(db: Database, sql: string, ...values: Value[]): T | undefined {
  return all<T>(db, sql, ...values)[0]
}

/** What a query gives under the name `id`. */
export function allIds<Id = string>(db: Database, sql: string, ...values: Value[]): Id[] {
  return all<{ id: Id }>(db, sql, ...values).map((row) => row.id)
}

export function run(db: Database, sql: string, ...values: Value[]): void {
  statement(db, sql).run(checked(values))
}
