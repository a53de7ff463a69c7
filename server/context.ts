import type { FastifyInstance } from 'fastify'
import type Database from 'libsql'
import type { Accounts } from './accounts'
import type { Codes } from './accounts/codes'
import type { Tables } from './base/tables'
import type { ImServer } from './im'
import type { Phones } from './phones'
import type { Till } from './wallet/till'

export interface Context {
  db: Database.Database
  /** the scene's folder: its database and its uploads */
  dataDir: string
  accounts: Accounts
  im: ImServer
  phones: Phones
  /** the SMS codes under way */
  codes: Codes
  till: Till
  features: readonly Feature[]
}

/** One feature of the app server, with its tables. */
export interface Feature extends Tables {
  /** Adds the feature's routes. Only who is signed in comes through, as `request.me`, unless a route is `open`. */
  serve(app: FastifyInstance, ctx: Context): void
  /** Deletes what it keeps of somebody who closes the account; a `Refusal` keeps the account open. */
  forget?(db: Database.Database, userId: string): void
}
