import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { goBack } from '@/host'
import { openInPhone } from '@/pages/openInPhone'
import FileReceivePreviewPage from '../FileReceivePreviewPage.vue'

vi.mock('./downloads', () => ({ downloadedFile: async () => undefined, keepDownload: async () => {} }))

const fetched = vi.spyOn(globalThis, 'fetch')
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  fetched.mockReset()
})

const open = (fileUrl = 'http://here/files/a.zip') =>
  openInPhone(FileReceivePreviewPage, { fileName: '路线.zip', fileUrl, fileSize: '3' })

test.each<[string, () => Promise<Response>, string]>([
  ['no longer there', async () => new Response('gone', { status: 404 }), '下载失败'],
  ['no network', () => Promise.reject(new TypeError('Failed to fetch')), '下载失败，请重试'],
])('%s: says so, and tries again when asked', async (_, answer, words) => {
  fetched.mockImplementationOnce(answer).mockImplementation(async () => new Response('zip'))
  const phone = await open()
  await vi.waitFor(() => expect(phone.screen.get('.dark').text()).toBe(words))
  expect(phone.top().text()).toContain('下载失败重试')
  await phone.tap('重试')
  await vi.waitFor(() => expect(phone.top().text()).toContain('打开'))
})

test('asks only the web, and nobody when the user leaves at once', async () => {
  const phone = await open('javascript:alert(1)')
  await vi.advanceTimersByTimeAsync(600)
  expect(phone.screen.get('.dark').text()).toBe('文件链接无效')
  await open()
  goBack()
  await vi.advanceTimersByTimeAsync(2000)
  expect(fetched).not.toHaveBeenCalled()
})
