import { beforeEach, expect, it, vi } from 'vitest'
import { contactState } from '@/store/state'
import { $go2ConversationPage, $pickUser, $pickUsers } from './pageHelpers'

const host = vi.hoisted(() => ({
  goBack: vi.fn(),
  openPage: vi.fn(),
  redirectTo: vi.fn(),
  emit: vi.fn(),
  routes: [] as string[],
}))
vi.mock('@/host', async (original) => ({
  ...(await original<object>()),
  goBack: host.goBack,
  openPage: host.openPage,
  redirectTo: host.redirectTo,
  pageStack: () => host.routes.map((route) => ({ route })),
}))

beforeEach(() => {
  vi.clearAllMocks()
  host.openPage.mockResolvedValue({ emit: host.emit })
})

const CHAT = 'pages/conversation/ConversationPage'

it.each([
  ['two pages below', ['home', CHAT, 'a', 'b'], 2],
  ['on top', ['home', CHAT], 0],
])('goes back to the chat page %s', (_, routes, steps) => {
  host.routes = routes
  $go2ConversationPage()
  expect(host.goBack).toHaveBeenCalledWith(steps)
  expect(host.openPage).not.toHaveBeenCalled()
})

it('opens the chat page when there is none', () => {
  host.routes = ['home']
  $go2ConversationPage()
  expect(host.openPage).toHaveBeenCalledWith(`/${CHAT}`)
  $go2ConversationPage({ instead: true })
  expect(host.redirectTo).toHaveBeenCalledWith(`/${CHAT}`)
})

it.each([
  [{}, { users: ['star', 'friend'], showCategoryLabel: true, confirmTitle: '确定' }],
  [
    { users: [], showCategoryLabel: false, confirmTitle: '邀请' },
    { users: [], showCategoryLabel: false, confirmTitle: '邀请' },
  ],
])('hands the picker its options: %j', async (options, handed) => {
  Object.assign(contactState, { favContactList: ['star'], friendList: ['friend'] })
  $pickUsers(options)
  await vi.waitFor(() =>
    expect(host.emit).toHaveBeenCalledWith('pickOptions', expect.objectContaining(handed)),
  )
})

it('answers with the picked user', () => {
  const successCB = vi.fn()
  $pickUser({ successCB })
  host.openPage.mock.calls[0]![1].events.pickedUser('lin')
  expect(successCB).toHaveBeenCalledWith('lin')
})
