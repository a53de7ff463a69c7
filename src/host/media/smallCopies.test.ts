import { expect, test, vi } from 'vitest'
import { smallCopy } from './smallCopies'

test('a picture whose server never answers holds up no other one', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  vi.spyOn(URL, 'createObjectURL').mockImplementation((copy) => `small ${copy}`)
  vi.stubGlobal('OffscreenCanvas', Object)
  const postMessage = vi.fn(({ url }: { url: string }, [asker]: MessagePort[]) => {
    if (!url.endsWith('dead')) asker!.postMessage(url)
  })
  vi.stubGlobal(
    'Worker',
    class {
      postMessage = postMessage
    },
  )

  const dead = ['dead', 'big-photo-dead'].map((url) => smallCopy(url, () => true))
  const others = ['a', 'b', 'a'].map((url) => smallCopy(url, () => true))
  await vi.advanceTimersByTimeAsync(2000)
  expect(await Promise.all(others)).toEqual(['small a', 'small b', 'small a'])
  expect(postMessage).toHaveBeenCalledTimes(4)
  vi.runAllTimers()
  // What takes long to draw never shows whole.
  expect(await Promise.all(dead)).toEqual(['dead', ''])
})
