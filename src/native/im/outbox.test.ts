import { expect, test } from 'vitest'
import { Outbox } from './outbox'

test('what the phone has no room for is kept with the next change, in its place', () => {
  const kept = new Map<string, string>()
  let isFull = false
  const storage = {
    get length() {
      return kept.size
    },
    key: (i: number) => [...kept.keys()][i] ?? null,
    getItem: (key: string) => kept.get(key) ?? null,
    setItem(key: string, value: string) {
      if (isFull) throw new Error('full')
      kept.set(key, value)
    },
    removeItem: (key: string) => void kept.delete(key),
  }
  const told: unknown[] = []
  const open = () => new Outbox({ storage, notKept: (error) => void told.push(error) }, 'box')
  const outbox = open()
  const put = (key: number) => outbox.put({ key, op: 'sendMessage', args: [], at: 0 })
  const afterReload = () =>
    open()
      .all()
      .map(({ key }) => key)

  put(1)
  isFull = true
  put(2)
  expect(told.length).toBe(1)
  expect(afterReload()).toEqual([1])
  isFull = false
  put(3)
  expect(afterReload()).toEqual([1, 2, 3])
})
