/** The phone's synchronous key-value store. */
export interface KeyValueStore {
  /** null when nothing is stored */
  get(key: string): unknown
  set(key: string, value: unknown): void
  remove(key: string): void
  keys(): string[]
  /** Removes all records that are meant, with the files that they name. */
  clear(isMeant: (key: string) => boolean): void
}

/** So ends the name of what can be had anew: nobody hears when there is no room for it. */
export const SPARE = '~'

export function memoryStore(): KeyValueStore {
  const values = new Map<string, unknown>()
  return {
    get: (key) => values.get(key) ?? null,
    set: (key, value) => void values.set(key, value),
    remove: (key) => void values.delete(key),
    keys: () => [...values.keys()],
    clear: (isMeant) => [...values.keys()].filter(isMeant).forEach((key) => values.delete(key)),
  }
}

let installed = memoryStore()

/** The phone puts its store here before the app starts; until then (and in tests) values live in memory. */
export function installPlatformStore(store: KeyValueStore) {
  installed = store
}

export const platformStore: KeyValueStore = {
  get: (key) => installed.get(key),
  set: (key, value) => installed.set(key, value),
  remove: (key) => installed.remove(key),
  keys: () => installed.keys(),
  clear: (isMeant) => installed.clear(isMeant),
}
