// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { fetchFile } from './appFiles'

it('waits for a slow file, and asks again for one whose connection has died without a word', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const asked: string[] = []
  vi.stubGlobal('fetch', async (address: string, { method = 'GET', signal }: RequestInit) => {
    asked.push(`${method} ${address}`)
    const isDead = address === 'dead' && asked.filter((one) => one === 'GET dead').length === 1
    const late = new Promise<never>((_, fail) =>
      signal!.addEventListener('abort', () => fail(signal!.reason)),
    )
    if (isDead) return late
    const body = new ReadableStream({
      async pull(stream) {
        await new Promise((done) => setTimeout(done, 8000))
        stream.enqueue(new TextEncoder().encode('x'))
        if (++parts === 10) stream.close()
      },
    })
    let parts = 0
    return new Response(body)
  })
  const slow = fetchFile('slow')
  await vi.advanceTimersByTimeAsync(90_000)
  expect(await slow).toBe('x'.repeat(10))
  expect(asked).toEqual(['GET slow'])

  const dead = fetchFile('dead')
  await vi.advanceTimersByTimeAsync(10_000)
  await vi.waitFor(() => expect(asked.at(-1)).toBe('GET dead'))
  await vi.advanceTimersByTimeAsync(90_000)
  expect(await dead).toBe('x'.repeat(10))
  expect(asked.filter((one) => one === 'GET dead')).toHaveLength(2)
})
