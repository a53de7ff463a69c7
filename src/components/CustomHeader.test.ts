import { mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { getStorageItem, setStorageItem } from '@/base/storage'
import CustomHeader from './CustomHeader.vue'

const host = vi.hoisted(() => ({ goBack: vi.fn(), switchTab: vi.fn(), pages: 1, handlesBack: vi.fn() }))
vi.mock('@/host', () => ({
  goBack: host.goBack,
  switchTab: host.switchTab,
  thisPage: () => ({ handlesBack: host.handlesBack }),
  pageStack: () => Array(host.pages).fill({}),
  systemInfo: () => ({ statusBarHeight: 24 }),
}))
beforeEach(() => vi.clearAllMocks())

it.each([
  ['over other pages', 2, true, false],
  ['alone', 1, false, true],
])('goes back %s, and leaves a shared page for the chat tab', async (_, pages, flagStays, toChats) => {
  host.pages = pages
  setStorageItem('IS_WX_SHARE', true)
  await mount(CustomHeader).get('button').trigger('click')
  expect(getStorageItem('IS_WX_SHARE')).toBe(flagStays ? true : null)
  expect(host.goBack).toHaveBeenCalledTimes(toChats ? 0 : 1)
  expect(host.switchTab).toHaveBeenCalledTimes(toChats ? 1 : 0)
})

it('ends first what is open on the page', async () => {
  host.handlesBack.mockReturnValueOnce(true)
  await mount(CustomHeader).get('button').trigger('click')
  expect([...host.goBack.mock.calls, ...host.switchTab.mock.calls]).toEqual([])
})

it('draws one arrow, and a menu that leads nowhere by itself', async () => {
  expect(mount(CustomHeader, { props: { showBack: true } }).findAll('button')).toHaveLength(1)
  const menu = mount(CustomHeader, { props: { leftIcon: 'bars' } })
  await menu.get('button').trigger('click')
  expect(menu.emitted('click-left')).toHaveLength(1)
  expect(host.goBack).not.toHaveBeenCalled()
  expect(host.switchTab).not.toHaveBeenCalled()
})

it('tells its height and taps on its right side', async () => {
  const header = mount(CustomHeader, { slots: { right: '<button class="mine">完成</button>' } })
  await header.get('.mine').trigger('click')
  expect(header.emitted('click-right')).toHaveLength(1)
  expect(header.emitted('height-update')).toEqual([[68]])
})
