import { expect, test, vi } from 'vitest'
import { Emitter } from './emitter'

test('a listener that throws, or goes while it is called, costs the others nothing', () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const emitter = new Emitter()
  const heard: unknown[] = []
  const once = (value: unknown) => {
    heard.push(value)
    emitter.off('news', once)
    throw new Error('kaputt')
  }
  emitter.on('news', once)
  emitter.on('news', (...values) => heard.push(values))
  emitter.emit('news', 1, 2)
  emitter.emit('news', 3)
  expect(heard).toEqual([1, [1, 2], [3]])
  expect(logged).toHaveBeenCalledOnce()
})
