import { operations, type OperationName } from './operations'

/**
 * How arguments and answers cross between the app and the IM module, for both sides: the app calls with
 * `callNative`, the module builds its handle with `offerNative`, and each works with plain values.
 */
export type NativeImClient = Record<OperationName, (...args: any[]) => any>

/** cross as JSON text */
const records = new Set(['conversation', 'payload', 'notice'])
/** 64 bits wide: cross as decimal text */
const longs = new Set(['uid', 'beforeUid', 'timestamp', 'startTime', 'endTime'])
const callbacks = new Set(['prepared', 'progress', 'success', 'failure'])

export function callNative(client: NativeImClient, name: OperationName, values: unknown[]): any {
  const { arguments: names, answers, json } = operations[name]
  const args = names.map((argument, i) => {
    const value = values[i]
    if (records.has(argument)) return value === '' ? '' : JSON.stringify(value ?? '')
    if (longs.has(argument)) return String(value ?? 0)
    if (!callbacks.has(argument)) return value
    if (typeof value !== 'function') return () => {}
    return json && argument === 'success' ? (text: string) => value(parse(text)) : value
  })
  const answer = client[name](...args)
  return json && answers === 'value' ? parse(answer) : answer
}

export function offerNative(name: OperationName, operation: (...values: any[]) => unknown) {
  const { arguments: names, answers, json } = operations[name]
  return (...args: any[]) => {
    const values = names.map((argument, i) => {
      if (records.has(argument)) return parse(args[i])
      return json && argument === 'success' ? (value: unknown) => args[i](write(value)) : args[i]
    })
    const answer = operation(...values)
    return json && answers === 'value' ? write(answer) : answer
  }
}

/** An unknown record is an empty text on the way and `undefined` on both sides. */
const write = (value: unknown) => (value == null ? '' : JSON.stringify(value))
const parse = (text: string) => (text ? JSON.parse(text) : undefined)
