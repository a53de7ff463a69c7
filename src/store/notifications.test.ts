import { beforeEach, expect, test, vi } from 'vitest'
import {
  Conversation,
  cvk,
  EventType,
  type FriendRequest,
  Message,
  MessageStatus,
  TextMessageContent,
  toLong,
} from '@/cvk'
import { notices } from '@/host/notices'
import { phone } from '@/host/phone'
import { installImDouble } from '@/native/im/testDouble'
import { handlers } from './events'
import { notify } from './notifications'
import { conversationState } from './state'

const [crew, bob] = [new Conversation(1, 'crew'), new Conversation(0, 'bob')]
const ring = vi.fn(async () => {})
vi.stubGlobal('Audio', function () {
  return { play: ring }
})

let unreadRequests = 0
installImDouble({
  getUnreadFriendRequestStatus: () => unreadRequests,
  getIncommingFriendRequest: () => [],
  getConversationInfo: (conversation) => ({
    conversation,
    unreadCount: { unread: 1, unreadMention: 0, unreadMentionAll: 0 },
  }),
  isBlackListed: (userId) => userId === 'pest',
})

const listUnread = (...unread: Conversation[]) =>
  (conversationState.conversationInfoList = [crew, bob].map((conversation) => ({
    conversation,
    _unread: Number(unread.includes(conversation)),
  })) as never)

let uid = 0
function message(text: string, { to = crew, from = 'gu', status = MessageStatus.Unread as number } = {}) {
  const [messageContent, messageUid] = [new TextMessageContent(text), toLong(++uid)]
  const told = { conversation: to, direction: 1, from, status, messageContent, messageUid }
  return Object.assign(new Message(), told)
}
function say(...said: Parameters<typeof message>) {
  const one = message(...said)
  notify([one])
  return one.messageUid
}
const shown = () => notices.shown.map(({ title, text }) => `${title} ${text}`)

beforeEach(() => {
  phone.permissions = { POST_NOTIFICATIONS: 'granted' }
  listUnread()
  listUnread(crew, bob)
  ring.mockClear()
})

test('whom the user has blocked is not heard, also when they call for the user in a group', () => {
  say('@林晓雨 在吗', { from: 'pest', status: MessageStatus.Mentioned })
  expect([shown(), ring.mock.calls]).toEqual([[], []])
})

test('a notice goes with what it tells', () => {
  const ends = {
    recalled: (of: ReturnType<typeof toLong>) => cvk.eventEmitter.emit(EventType.RecallMessage, 'gu', of),
    deleted: (of: ReturnType<typeof toLong>) => cvk.eventEmitter.emit(EventType.MessageDeleted, of),
    'read elsewhere': () => listUnread(bob),
    'off the list': () => (conversationState.conversationInfoList = []),
  }
  for (const [how, end] of Object.entries(ends)) {
    listUnread(crew, bob)
    const other = say('别的')
    const said = say('密码是 1234')
    cvk.eventEmitter.emit(EventType.RecallMessage, 'gu', other)
    expect(shown(), how).toEqual(['新消息来了 密码是 1234'])
    end(said)
    expect(shown(), how).toEqual([])
  }
})

test('what calls for the user stays until its chat is read', () => {
  say('@林晓雨 几点', { status: MessageStatus.Mentioned })
  say('我也想知道')
  expect(shown()).toEqual(['有人@你 @林晓雨 几点'])
  listUnread(bob)
  listUnread(crew, bob)
  say('七点')
  expect(shown()).toEqual(['新消息来了 七点'])
})

test('of what was missed together each chat has one notice: the last message, or the last that calls for the user', () => {
  const made = vi.fn(function () { return { close() {} } }) // prettier-ignore
  vi.stubGlobal('Notification', Object.assign(made, { permission: 'granted' }))
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  notify([
    message('早'),
    message('你好', { to: bob }),
    message('@林晓雨 几点', { status: MessageStatus.Mentioned }),
    message('在吗', { to: bob }),
    message('我也想知道'),
    message('@林晓雨 在吗', { from: 'pest', status: MessageStatus.Mentioned }),
  ])
  const texts = made.mock.calls.map(([title, { body }]: any) => `${title} ${body}`)
  expect(texts).toEqual(['有人@你 @林晓雨 几点', '新消息来了 在吗'])
  hidden.mockRestore()
})

test('what a hidden window was called for keeps nothing out of the window, and still goes when it is recalled', () => {
  const close = vi.fn()
  vi.stubGlobal('Notification', Object.assign(function () { return { close } }, { permission: 'granted' })) // prettier-ignore
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  const call = say('@林晓雨 看到没', { status: MessageStatus.Mentioned })
  hidden.mockReturnValue(false)
  say('人呢')
  expect(shown()).toEqual(['新消息来了 人呢'])
  expect(close).not.toHaveBeenCalled()
  cvk.eventEmitter.emit(EventType.RecallMessage, 'gu', call)
  expect(close).toHaveBeenCalledOnce()
  expect(shown()).toEqual(['新消息来了 人呢'])
})

test('friend requests that wait have one notice, until they are read', async () => {
  const hear = async (unread: number, ...requests: Partial<FriendRequest>[]) => {
    unreadRequests = unread
    const rows = requests.map((row) => ({ target: 'mia', status: 0, readStatus: 0, ...row }))
    handlers[EventType.FriendRequestUpdate]!(rows as FriendRequest[])
    await vi.dynamicImportSettled()
  }
  await hear(1, { target: 'pest' }, { status: 3 }, { readStatus: 1 })
  // The page that lists them was open.
  await hear(0, {})
  expect(shown()).toEqual([])
  await hear(2, {}, { target: 'gu' })
  expect(shown()).toEqual(['有新的好友请求 '])
  await hear(0)
  await vi.waitFor(() => expect(shown()).toEqual([]))
})
