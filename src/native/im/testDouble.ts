import { nativeEvents } from '@/host/events'
import { registerNativeModule } from '@/host/nativeModules'
import { type NativeImClient, offerNative } from './coding'
import { type OperationName, operations } from './operations'

type Answers = Partial<Record<OperationName, (...values: any[]) => unknown>>

/**
 * Takes the IM module's place in tests. Operations work with plain values; those that a test doesn't give do
 * nothing. `calls` has every call as it crossed, its callbacks left out.
 */
export function installImDouble(answers: Answers = {}) {
  const calls: [name: OperationName, ...args: unknown[]][] = []
  const names = Object.keys(operations) as OperationName[]
  const known: Answers = { getServerDeltaTime: () => 0, ...answers }
  const client = Object.fromEntries(
    names.map((name) => [
      name,
      (...args: unknown[]) => {
        calls.push([name, ...args.filter((arg) => typeof arg !== 'function')])
        return offerNative(name, known[name] ?? (() => undefined))(...args)
      },
    ]),
  ) as NativeImClient
  registerNativeModule('im-client', client)

  return {
    calls,
    called: (name: OperationName) => calls.filter(([called]) => called === name).map(([, ...args]) => args),
    /** Reports as the module does: records and lists as JSON text. */
    notify(name: string, ...values: unknown[]) {
      const args = values.map((value) => (value && typeof value === 'object' ? JSON.stringify(value) : value))
      nativeEvents.emit('cvk-event', { args: [name, ...args] })
    },
  }
}
