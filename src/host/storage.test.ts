import { expect, test, vi } from 'vitest'
import { dialogs } from './dialogs'
import { keepFile } from './files'
import { openStorage } from './storage'

/** What the browser keeps, as long as it is small enough. */
const disk = vi.hoisted(() => ({ kept: new Map<string, string>(), room: Infinity, meanwhile() {} }))

vi.mock('./database', () => ({
  async inStore(_store: string, _mode: string, work: (store: object) => { result: unknown } | void) {
    const next = new Map(disk.kept)
    const answer = work({
      getAllKeys: () => ({ result: [...next.keys()] }),
      getAll: () => ({ result: [...next.values()] }),
      put: (value: string, key: string) => void next.set(key, value),
      delete: (key: string) => void next.delete(key),
    })
    if ([...next.values()].join('').length > disk.room) throw new DOMException('full', 'QuotaExceededError')
    disk.kept = next
    disk.meanwhile()
    return answer?.result
  },
}))

vi.stubGlobal('IDBKeyRange', { upperBound() {} })

test('what there is no room for keeps nothing else out, is told once, and is written when there is room', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const storage = await openStorage()
  disk.room = 10
  storage.set('lists~', 'x'.repeat(30))
  storage.set('token', 'abc')
  await vi.waitFor(() => expect([...disk.kept]).toEqual([['token', 'abc']]))
  // What can be had anew is no loss.
  expect(dialogs.questions).toEqual([])
  const photo = await keepFile(new Blob(), 'photo.jpg')
  expect(dialogs.questions.map(({ title }) => title)).toEqual(['新内容没有保存下来'])
  storage.set('token', 'def')
  await vi.waitFor(() => expect(disk.kept.get('token')).toBe('def'))
  expect(dialogs.questions).toHaveLength(1)

  disk.room = 50
  storage.remove('token')
  await vi.waitFor(() => expect([...disk.kept.keys()]).toEqual(['lists~', photo]))
  expect((await openStorage()).get('lists~')).toBe(storage.get('lists~'))
})

test('each value is under its own key, whatever another window does meanwhile', async () => {
  disk.kept = new Map(Object.entries({ first: 'a', second: 'b' }))
  disk.meanwhile = () => void disk.kept.delete('first')
  expect((await openStorage()).get('second')).toBe('b')
})
