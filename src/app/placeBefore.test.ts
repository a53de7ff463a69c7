import { beforeEach, expect, test, vi } from 'vitest'
import { goBack, hideLoading, onAskUnsaved, openPage, reLaunch, showLoading } from '@/host'
import { mountPhone } from '@/host/testPhone'
import { keepPlace, mayStartAgain, placeBefore } from './placeBefore'

let isUnsaved = false
const startAgain = vi.fn()
const screen = mountPhone({
  routes: ['p/Form', 'p/Lost'].map((path) => ({ path, title: '' })),
  async load(route) {
    if (route === 'p/Lost') throw new Error()
    return { setup: () => onAskUnsaved(() => isUnsaved), render: () => null }
  },
  startAgain,
  mayStartAgain,
})
const server = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response())
beforeEach(() => reLaunch('/p/Form'))

/** Whether the app starts anew by itself for a page whose code doesn't come. */
async function startsFor(options = {}) {
  startAgain.mockClear()
  void openPage('/p/Lost', options)
  await vi.waitFor(() => expect(screen.text().includes('没能打开')).toBe(!startAgain.mock.calls.length))
  return startAgain.mock.calls.length > 0
}

test('a lost page brings a new start, unless something would end with that or it has been tried', async () => {
  expect(await startsFor()).toBe(true)
  goBack()
  expect(await startsFor({ events: {} })).toBe(false)
  goBack()
  isUnsaved = true
  expect(await startsFor()).toBe(false)
  goBack()
  isUnsaved = false
  showLoading('处理中')
  expect(await startsFor()).toBe(false)
  goBack()
  hideLoading()
  server.mockRejectedValueOnce(new Error())
  expect(await startsFor()).toBe(false)
  keepPlace()
  placeBefore()
  goBack()
  expect(await startsFor()).toBe(false)
})
