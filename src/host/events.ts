import { Emitter } from '@/base/emitter'

/** The shell's global bus for named app events. */
export const appEvents = new Emitter()

/** The channels on which native modules report; a listener gets `{ args }`. */
export const nativeEvents = new Emitter()
