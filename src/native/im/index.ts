import { nativeEvents, registerNativeModule } from '@/host'
import { allOperations, nativeClient } from './nativeClient'
import { Core } from './core'
import { browserTransport } from './transport'

const core = new Core(browserTransport(), (args) => nativeEvents.emit('cvk-event', { args }))

/** The IM module of this phone. */
export const nativeImClient = nativeClient(allOperations(core))

registerNativeModule('im-client', nativeImClient)
