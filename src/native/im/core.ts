import type { Copy } from './copy'
import type { Rows } from './protocol'

/** What the operations of the module work with. */
export interface Im {
  /** the signed-in user; empty when nobody is */
  readonly me: string
  readonly copy: Copy
  /** the server's time */
  now(): number
  /** Has the server do something; rejects with a numeric code, with 1 while there is no connection. */
  ask(op: string, ...args: unknown[]): Promise<any>
  /** Has the server do something without an answer: now, or when there is a connection again. */
  write(op: string, ...args: unknown[]): void
  /** Tells the app, after the present call has returned. Records and lists cross as JSON text. */
  raise(notification: string, ...values: unknown[]): void
  /** Hears the rows of a kind that are new or differ from those held, once a frame. */
  on<K extends keyof Rows>(kind: K, changed: (rows: Rows[K]) => void): void
}
