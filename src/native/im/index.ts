import { nativeEvents, registerNativeModule } from '@/host'
import type { CallLine } from '../calls/protocol'
import { allOperations, nativeClient } from './nativeClient'
import { Core } from './core'
import { browserTransport } from './transport'

/** Puts the IM module onto this phone, and answers the line that calls share with it. */
export function installImModule(): CallLine {
  const core = new Core(browserTransport(), (args) => nativeEvents.emit('cvk-event', { args }))
  registerNativeModule('im-client', nativeClient(allOperations(core)))
  return core
}
