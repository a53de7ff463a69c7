import { operations, type UnsupportedOperation } from '@/native/im/operations'
import { later, now } from './ask'

/** What the app has no use for is passed on too, for the module to refuse. */
export const unsupportedOperations = Object.fromEntries(
  (Object.keys(operations) as UnsupportedOperation[])
    .filter((name) => !operations[name].reached)
    .map((name) => [name, operations[name].answers === 'value' ? now(name) : later(name)]),
) as Record<UnsupportedOperation, (...values: any[]) => unknown>
