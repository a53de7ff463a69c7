import { beforeEach, expect, it, vi } from 'vitest'
import { contactState } from '@/store/state'
import { $go2ConversationPage, $pickUser, $pickUsers } from './pageHelpers'

const host = vi.hoisted(() => ({
  goBack: vi.fn(),
  openPage: vi.fn(),
  emit: vi.fn(),
  stack: [] as object[],
}))
vi.mock('@/host', async (original) => ({
  ...(await original<object>()),
  goBack: host.goBack,
  openPage: host.openPage,
  pageStack: () => host.stack,
}))

beforeEach(() => {
  vi.clearAllMocks()
  host.openPage.mockResolvedValue({ emit: host.emit })
})

const CHAT = 'pages/conversation/ConversationPage'
const page = (route: string, isUnsaved = false) => ({ route, isUnsaved, offers: {} })
const chat = (isOpenChat: boolean) => ({ ...page(CHAT), offers: { isOpenChat: () => isOpenChat } })
const home = page('home')
const profile = page('profile')
const form = page('form', true)

it.each([
  ['two pages below', [home, chat(true), profile, profile], 2],
  ['on top', [home, chat(true)], 0],
])('goes back to the chat %s', (_, stack, steps) => {
  host.stack = stack
  $go2ConversationPage()
  expect(host.goBack).toHaveBeenCalledWith(steps)
  expect(host.openPage).not.toHaveBeenCalled()
})

it.each([
  ['in the place of another one and what lies above it', [chat(false), profile], {}, [0, 1]],
  ['above what somebody is writing', [chat(true), form, profile], {}, [0, 2]],
  ['above all that its user comes back to', [chat(false), profile, form], { keeps: () => true }, [0]],
  ['when there is none', [profile], {}, []],
  ['in the place of a page that nobody needs any more', [profile], { instead: true }, [0]],
])('opens a chat %s', (_, above, how, closed) => {
  host.stack = [home, ...above]
  $go2ConversationPage(how)
  expect(host.openPage).toHaveBeenCalledWith(`/${CHAT}`, { instead: closed.map((i) => above[i]) })
  expect(host.goBack).not.toHaveBeenCalled()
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
