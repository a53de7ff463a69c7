import type { FastifyInstance } from 'fastify'
import type Database from 'libsql'
import type { Accounts } from './accounts'
import type { ImServer } from './im'
import type { Phones } from './phones'

export interface Context {
  db: Database.Database
  /** the scene's folder: its database and its uploads */
  dataDir: string
  accounts: Accounts
  im: ImServer
  phones: Phones
}

/** One feature of the app server: it adds its routes and creates its own tables. */
export type Feature = (app: FastifyInstance, ctx: Context) => void
