import { logAt } from './log'

type Listener = (...values: any[]) => void

/** Calls the listeners of a name at once and in the order of adding; one that throws costs the others nothing. */
export class Emitter {
  private listeners = new Map<string, Listener[]>()

  on(name: string, listener: Listener) {
    this.listeners.set(name, [...(this.listeners.get(name) ?? []), listener])
  }

  /** Without a listener, all of the name's go. */
  off(name: string, listener?: Listener) {
    const left = listener ? (this.listeners.get(name) ?? []).filter((other) => other !== listener) : []
    if (left.length) this.listeners.set(name, left)
    else this.listeners.delete(name)
  }

  emit(name: string, ...values: any[]) {
    for (const listener of this.listeners.get(name) ?? []) {
      try {
        listener(...values)
      } catch (error) {
        logAt('error', __AT__, `${name} 的监听器出错:`, error)
      }
    }
  }
}
