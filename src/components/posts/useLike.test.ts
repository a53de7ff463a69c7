import { reactive } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { useLike } from './useLike'

const toast = vi.hoisted(() => vi.fn())
vi.mock('@/host', () => ({ toast }))
beforeEach(() => toast.mockReset())

/** A server that answers when the test says so. */
function setUp({ wait = false, liked = false } = {}) {
  const post = reactive({ liked: false, likes: 4 })
  let onServer = liked
  const answers: (() => void)[] = []
  const send = vi.fn(
    () =>
      new Promise<{ on: boolean; count: number }>((done) => {
        onServer = !onServer
        const answer = { on: onServer, count: onServer ? 8 : 7 }
        answers.push(() => done(answer))
      }),
  )
  const like = useLike(send, { on: 'liked', count: 'likes', wait })
  const answer = async () => {
    answers.at(-1)!()
    await new Promise((done) => setTimeout(done))
  }
  return { post, like: () => like(post), send, answer }
}

test('a like shows at once, then what the server says', async () => {
  const { post, like, answer } = setUp()
  void like()
  expect(post).toEqual({ liked: true, likes: 5 })
  await answer()
  expect(post).toEqual({ liked: true, likes: 8 })
})

test('a second tap counts after the first has its answer', async () => {
  const { post, like, send, answer } = setUp()
  void like()
  void like()
  expect([post.liked, send.mock.calls.length]).toEqual([false, 1])
  await answer()
  expect(send).toHaveBeenCalledTimes(2)
  await answer()
  expect(post).toEqual({ liked: false, likes: 7 })
})

test('what the user wanted counts, also when the item is read anew before the answer', async () => {
  const { post, like, send, answer } = setUp()
  void like()
  Object.assign(post, { liked: false, likes: 4 })
  await answer()
  expect([post, send.mock.calls.length]).toEqual([{ liked: true, likes: 8 }, 1])
})

test.each([true, false])('a tap never takes back what was liked on another phone; wait: %s', async (wait) => {
  const { post, like, answer } = setUp({ liked: true, wait })
  void like()
  await answer()
  await answer()
  expect(post).toEqual({ liked: true, likes: 8 })
})

test('with “wait” nothing changes before the answer, and a failure changes nothing', async () => {
  const { post, like, send, answer } = setUp({ wait: true })
  void like()
  void like()
  expect([post.liked, send.mock.calls.length]).toEqual([false, 1])
  await answer()
  expect(post.liked).toBe(true)
  send.mockRejectedValueOnce(new Error())
  await like()
  expect(post).toEqual({ liked: true, likes: 8 })
  expect(toast).toHaveBeenCalledWith('操作失败')
})
