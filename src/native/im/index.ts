import { nativeEvents, registerNativeModule } from '@/host'
import { allOperations, nativeClient } from './nativeClient'
import { Core } from './core'
import { browserTransport } from './transport'

/** Puts the IM module onto this phone. */
export function installImModule() {
  const core = new Core(browserTransport(), (args) => nativeEvents.emit('cvk-event', { args }))
  registerNativeModule('im-client', nativeClient(allOperations(core)))
}
