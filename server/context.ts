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

/** Ends a request with a code and a text written for the user. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
  }
}

/** The answer to a request that worked. Callers of some writes test for an answer without `data`. */
export function ok(data?: unknown) {
  return data === undefined ? { code: 200, msg: 'success' } : { code: 200, msg: 'success', data }
}
