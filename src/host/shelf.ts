import { inStore } from './database'

/** Its keys follow all others. */
export const SHELF = '~'

/** For what can be had anew: the app starts without waiting for it, and nobody hears when there is no room. */
export interface Shelf {
  read(): Promise<Map<string, string>>
  /** All of it, or nothing; with `alone` in the place of all that lies there. */
  put(texts: Map<string, string>, alone: boolean): Promise<void>
  clear(): Promise<void>
}

const all = () => IDBKeyRange.lowerBound(SHELF)

export const shelf: Shelf = {
  async read() {
    let texts!: IDBRequest<string[]>
    const names = await inStore('values', 'readonly', (store) => {
      texts = store.getAll(all())
      return store.getAllKeys(all())
    })
    return new Map(names.map((name, i) => [String(name).slice(SHELF.length), texts.result[i]!]))
  },
  put: (texts, alone) =>
    inStore('values', 'readwrite', (store) => {
      if (alone) store.delete(all())
      for (const [name, text] of texts) store.put(text, SHELF + name)
    }),
  clear: () => inStore('values', 'readwrite', (store) => store.delete(all())),
}
