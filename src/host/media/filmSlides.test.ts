import { expect, test, vi } from 'vitest'
import { showFilms } from './filmSlides'

test.each([
  ['of an unknown kind', async () => new Response('film'), /播放不了.*保存/],
  ['that is gone', async () => new Response('', { status: 404 }), /^视频打不开$/],
  ['without a network', () => Promise.reject(new TypeError('Failed to fetch')), /^视频打不开$/],
])('only a film that is there is one to save: %s', async (_, answer, words) => {
  vi.stubGlobal('fetch', answer)
  const on = vi.fn()
  showFilms({ addFilter() {}, on } as any)
  const content: any = { type: 'video', data: { src: '/film.webm' }, onLoaded() {} }
  on.mock.calls.find(([name]) => name === 'contentLoad')![1]({ content, preventDefault() {} })
  content.element.querySelector('video').dispatchEvent(new Event('error'))
  await expect.poll(() => content.element.textContent).toMatch(words)
})
