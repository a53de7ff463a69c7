import { expect, test, vi } from 'vitest'
import { smallCopy } from './smallCopies'

test('a picture whose server never answers holds up no other one', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  vi.spyOn(URL, 'createObjectURL').mockImplementation((copy) => `small ${copy}`)
  vi.stubGlobal('OffscreenCanvas', Object)
  const postMessage = vi.fn(({ url }: { url: string }, [asker]: MessagePort[]) => {
    if (url !== 'dead') asker!.postMessage(url)
  })
  vi.stubGlobal(
    'Worker',
    class {
      postMessage = postMessage
    },
  )

  const dead = smallCopy('dead', () => true)
  const others = ['a', 'b', 'a'].map((url) => smallCopy(url, () => true))
  vi.advanceTimersByTime(1000)
  expect(await Promise.all(others)).toEqual(['small a', 'small b', 'small a'])
  expect(postMessage).toHaveBeenCalledTimes(3)
  vi.runAllTimers()
  expect(await dead).toBe('dead')
})
