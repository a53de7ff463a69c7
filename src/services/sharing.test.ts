import { beforeEach, expect, test, vi } from 'vitest'
import { sharePage, shareToWeChat } from './shareUtils'

const host = vi.hoisted(() => ({ confirm: vi.fn(), share: vi.fn(), toast: vi.fn() }))
vi.mock('@/host', () => host)
vi.mock('@/host/share', () => host)

beforeEach(() => {
  vi.resetAllMocks()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

test('an invitation goes to a chat with the app’s own words', async () => {
  expect(await shareToWeChat({})).toBe(true)
  const words = { title: '邀请你加入', summary: '快来和我一起玩吧', imageUrl: '/static/logo.png' }
  expect(host.share).toHaveBeenCalledWith(expect.objectContaining({ scene: 'WXSceneSession', ...words }))
  expect(host.toast).toHaveBeenCalledWith('分享成功', { icon: 'success' })
})

test.each([
  ['share:fail unsupported type', '不支持的分享类型'],
  ['share:fail not installed', '微信未安装'],
  ['share:fail not available', '微信分享不可用'],
  ['', '分享失败'],
])('the user learns why it failed: "%s"', async (message, text) => {
  host.share.mockRejectedValue(new Error(message))
  await expect(shareToWeChat({})).rejects.toThrow(message)
  expect(host.toast.mock.calls).toEqual([[text]])
})

test('who thinks better of it hears nothing more', async () => {
  host.share.mockRejectedValue(new Error('share:fail cancel'))
  expect(await shareToWeChat({})).toBe(false)
  await sharePage('/pages/x')
  expect([host.toast, host.confirm].flatMap((said) => said.mock.calls)).toEqual([])
})

test('a page that cannot be shared is shown instead', async () => {
  host.share.mockRejectedValue(new Error('share:fail'))
  await sharePage('/pages/discovery/ShopPage', '精彩商城')
  expect(host.confirm.mock.calls[0]![0].content).toContain('精彩商城')
})
