import { Emitter } from '@/base/emitter'

declare global {
  /**
   * The app's own events, each with the values that it carries. A feature adds its own in a file of its own:
   * `declare global { interface AppEvents { postDeleted: [postId: string] } }`
   */
  interface AppEvents {}
}

/** The shell's global bus for named app events. */
export const appEvents = new Emitter<AppEvents>()

/** The channels on which native modules report; a listener gets `{ args }`. */
export const nativeEvents = new Emitter()
