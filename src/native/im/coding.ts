import { operations, type OperationName } from './operations'

/**
 * How arguments and answers cross between the app and the IM module, for both sides: the app calls with
 * `callNative`, the module builds its handle with `offerNative`, and each works with plain values.
 */
export type NativeImClient = Record<OperationName, (...args: any[]) => any>

export type Callbacks = Partial<Record<(typeof callbackNames)[number], ((...values: any[]) => void) | null>>

const callbackNames = ['prepared', 'progress', 'success', 'failure'] as const
const isCallback = (argument: string): argument is keyof Callbacks =>
  (callbackNames as readonly string[]).includes(argument)

/** cross as JSON text */
const records = new Set(['conversation', 'payload', 'notice'])
/** 64 bits wide: cross as decimal text */
const longs = new Set(['uid', 'beforeUid', 'timestamp', 'startTime', 'endTime'])

/** What an argument is when the caller leaves it out. */
const defaults: Record<string, unknown> = {
  refresh: false,
  groupId: '',
  portrait: '',
  extra: '',
  memberIds: [],
  memberExtra: '',
  lines: [0],
  notice: '',
  toUsers: [],
  contentTypes: [],
  fromIndex: 0,
  before: true,
  count: 20,
  withUser: '',
  draft: '',
  clearMessages: false,
  disablePush: false,
  clearSession: false,
}

/** `values` are the arguments in their order, without the callbacks. */
export function callNative(
  client: NativeImClient,
  name: OperationName,
  values: unknown[] = [],
  callbacks: Callbacks = {},
): any {
  const { arguments: names, answers, json } = operations[name]
  let next = 0
  const args = names.map((argument) => {
    if (isCallback(argument)) {
      const callback = callbacks[argument] ?? (() => {})
      return json && argument === 'success' ? (text: string) => callback(parse(text)) : callback
    }
    const value = values[next++] ?? defaults[argument]
    if (records.has(argument)) return value === undefined ? '' : JSON.stringify(value)
    return longs.has(argument) ? String(value ?? 0) : value
  })
  const answer = client[name](...args)
  return json && answers === 'value' ? answered(answer, parse) : answer
}

/** The operation as the module's handle offers it. */
export function offerNative(name: OperationName, operation: (...values: any[]) => unknown) {
  const { arguments: names, answers, json } = operations[name]
  return (...args: any[]) => {
    const values = names.map((argument, i) => {
      if (records.has(argument)) return parse(args[i])
      return json && argument === 'success' ? (value: unknown) => args[i](write(value)) : args[i]
    })
    const answer = operation(...values)
    return json && answers === 'value' ? answered(answer, write) : answer
  }
}

/** Goes on with an answer, or with what a promise brings. */
export function answered<T>(answer: any, goOn: (value: any) => T): T | Promise<T> {
  return answer instanceof Promise ? answer.then(goOn) : goOn(answer)
}

/** An unknown record is an empty text on the way and `undefined` on both sides. */
const write = (value: unknown) => (value == null ? '' : JSON.stringify(value))
const parse = (text: string) => (text ? JSON.parse(text) : undefined)
