import { logAt } from './log'

type Listener = (...values: any[]) => void

/** What an event carries; `Events` names its events with a list of values each. */
export type Values<Events, Name extends keyof Events> = Events[Name] extends any[] ? Events[Name] : never

/** Calls the listeners of a name at once and in the order of adding; one that throws costs the others nothing. */
export class Emitter<Events = Record<string, any[]>> {
  private listeners = new Map<keyof Events, Listener[]>()

  on<Name extends keyof Events>(name: Name, listener: (...values: Values<Events, Name>) => void) {
    this.listeners.set(name, [...(this.listeners.get(name) ?? []), listener as Listener])
  }

  /** Without a listener, all of the name's go. */
  off<Name extends keyof Events>(name: Name, listener?: (...values: Values<Events, Name>) => void) {
    const left = listener ? (this.listeners.get(name) ?? []).filter((other) => other !== listener) : []
    if (left.length) this.listeners.set(name, left)
    else this.listeners.delete(name)
  }

  removeListener = this.off

  emit<Name extends keyof Events>(name: Name, ...values: Values<Events, Name>) {
    for (const listener of this.listeners.get(name) ?? []) {
      try {
        listener(...values)
      } catch (error) {
        logAt('error', __AT__, `${String(name)} 的监听器出错:`, error)
      }
    }
  }
}
