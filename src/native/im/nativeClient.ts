import { atServer } from './atServer'
import { chatrooms } from './chatrooms'
import { type NativeImClient, offerNative } from './coding'
import { conversations } from './conversations'
import type { Core } from './core'
import { device } from './device'
import { groups } from './groups'
import { history } from './history'
import { messages } from './messages'
import { type OperationName, operations, type SupportedOperation } from './operations'
import { people } from './people'
import { settings } from './settings'
import { Views } from './views'

/** What the module can do, on plain values. An operation that the app hears of through callbacks promises. */
export function allOperations(core: Core) {
  const views = new Views(core)
  return {
    ...atServer(core),
    ...chatrooms(core),
    ...people(core),
    ...groups(core),
    ...settings(core),
    ...device(core, views),
    ...conversations(core, views),
    ...messages(core, views),
    ...history(core, views),
  } satisfies Record<SupportedOperation, (...values: any[]) => unknown>
}

const NOT_SUPPORTED = -2

/** The module as the app calls it. */
export function nativeClient(supported: Record<SupportedOperation, (...values: any[]) => unknown>) {
  const names = Object.keys(operations) as OperationName[]
  return Object.fromEntries(
    names.map((name) => {
      const { arguments: given, answers } = operations[name]
      const operation = (supported as Partial<Record<OperationName, (...values: any[]) => unknown>>)[name]
      if (answers === 'value') return [name, offerNative(name, operation ?? refuse(name))]
      const answered = (...values: any[]) => {
        const callback = (name: string) => values[given.indexOf(name)]
        const rest = values.filter((_, i) => given[i] !== 'success' && given[i] !== 'failure')
        const answer = operation ? operation(...rest) : Promise.reject(NOT_SUPPORTED)
        ;(answer as Promise<unknown>).then(callback('success'), callback('failure'))
      }
      return [name, offerNative(name, answered)]
    }),
  ) as NativeImClient
}

function refuse(name: string) {
  return () => {
    throw new Error(`${name} is not supported`)
  }
}
