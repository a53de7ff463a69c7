import { afterAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { computed } from 'vue'
import { session } from '@/base/session'
import { cacheManager } from '@/base/storage'
import {
  Conversation,
  cvk,
  KickoffGroupMemberVisibleNotification,
  Long,
  Message,
  MessageContentType,
  TextMessageContent,
} from '@/cvk'
import { network } from '@/host'
import { installImDouble } from '@/native/im/testDouble'
import { store } from '.'

vi.mock('@/host/http', () => ({ request: () => new Promise(() => {}), uploadFile: vi.fn() }))

const me = { userId: 'me', token: 'token', imToken: 'im' }
const bob = new Conversation(0, 'bob')
const crew = new Conversation(1, 'crew')
const CONNECTED = 1

/** What the IM module holds: uids in each conversation, oldest first. */
let held: Record<string, number[]>
let im: ReturnType<typeof installImDouble>
/** Answers of the module that a test keeps back */
let answers: (() => void)[] | null
let name: string
/** so many of the newest messages can be read without waiting */
let atHand: number
/** Answers that the user is in the chatroom. */
let joined: () => void
let unread: number
/** the user has deleted all messages up to this one */
let clearedUid: number
/** whether the phone has found what it knows */
let isKnown: boolean

/** Messages from this number on wait for a connection. */
const UNSENT = 9000

const message = ({ type, target }: Conversation, uid: number, fields = {}) => ({
  conversation: { type, target, line: 0 },
  messageId: uid,
  messageUid: String(uid),
  from: 'bob',
  direction: 1,
  status: 5,
  timestamp: uid * 1000,
  content: new TextMessageContent(`${uid}`).encode(),
  ...(uid >= UNSENT && { messageUid: '-1', from: 'me', direction: 0, status: 0 }),
  ...fields,
})

function info({ type, target }: Conversation) {
  const newest = held[target]?.at(-1) ?? 0
  return {
    conversation: { type, target, line: 0 },
    timestamp: newest * 1000,
    lastMessage: newest ? message(new Conversation(type, target), newest) : undefined,
    unreadCount: { unread, unreadMention: 0, unreadMentionAll: 0 },
    clearedUid,
  }
}

vi.useFakeTimers()

beforeEach(() => {
  held = { bob: [1, 2, 3], crew: [4] }
  answers = null
  name = '名'
  atHand = 20
  clearedUid = 0
  isKnown = false
  unread = 1
  im = installImDouble({
    getUserId: () => 'me',
    connect: () => Date.now() / 1000,
    getMyFriendList: () => (isKnown ? ['bob'] : []),
    getUserInfo: (uid) => ({ uid, displayName: name + uid }),
    getUserInfos: (uids: string[]) => uids.map((uid) => ({ uid, displayName: name + uid })),
    getGroupInfo: (target) => ({ target, name: '船员', portrait: 'p' }),
    getGroupInfos: (ids: string[]) => ids.map((target) => ({ target, name: '船员', portrait: 'p' })),
    getConversationInfos: () => [info(bob), info(crew)],
    getConversationInfo: info,
    getMessages(conversation, _types, _from, _before, count) {
      const all = held[conversation.target]
      const saved = all.filter((uid) => uid < UNSENT).slice(-Math.min(count, atHand))
      return [...saved, ...all.filter((uid) => uid >= UNSENT)].map((uid) => message(conversation, uid))
    },
    getMessagesV2(conversation, from, before, count, _user, success) {
      const all = held[conversation.target]
      const older = all.filter((uid) => !from || uid < from).slice(-count)
      const uids = before ? older : all.filter((uid) => uid > from).slice(0, count)
      const answer = () => success(uids.map((uid) => message(conversation, uid)))
      if (answers) answers.push(answer)
      else answer()
    },
    joinChatroom: (_id, success) => void (joined = success),
    getRemoteMessages: (_conversation, _uid, _count, success) => success([]),
  })
  if (!cvk.isInitialized) cvk.init()
  session.end('unauthorized')
  session.begin(me)
  im.notify('onConnectionStatusChange', CONNECTED)
})

// Its line would go on looking for a server.
afterAll(() => session.end('unauthorized'))

const frame = () => vi.advanceTimersByTimeAsync(70)
const uids = () => store.state.conversation.currentConversationMessageList.map(({ messageId }) => messageId)
const rows = () => store.state.conversation.conversationInfoList
const targets = () => rows().map(({ conversation }) => conversation.target)

function receive(conversation: Conversation, ...received: number[]) {
  held[conversation.target].push(...received)
  im.notify(
    'onReceiveMessage',
    received.map((uid) => message(conversation, uid)),
    false,
  )
}

test('a message moves its conversation up and leaves every other row alone', async () => {
  expect(targets()).toEqual(['crew', 'bob'])
  const [crewRow, bobRow] = rows()
  receive(bob, 5)
  await frame()
  expect(targets()).toEqual(['bob', 'crew'])
  expect(rows()[1]).toBe(crewRow)
  expect(rows()[0]).not.toBe(bobRow)
  expect(rows()[0].lastMessage?._from._displayName).toBe('名bob')
})

test('500 messages at once make a handful of updates', async () => {
  atHand = 1000
  await store.setCurrentConversation(bob)
  const lists = new Set([store.state.conversation.currentConversationMessageList])
  for (let uid = 10; uid < 510; uid += 50) {
    receive(bob, ...Array.from({ length: 50 }, (_, i) => uid + i))
    lists.add(store.state.conversation.currentConversationMessageList)
  }
  await frame()
  lists.add(store.state.conversation.currentConversationMessageList)
  expect(uids()).toHaveLength(503)
  expect(lists.size).toBeLessThan(4)
})

test('without a network one reads back in what the phone has', async () => {
  const online = vi.spyOn(network, 'online', 'get').mockReturnValue(false)
  onTestFinished(() => online.mockRestore())
  held.bob = Array.from({ length: 60 }, (_, i) => i + 1)
  await store.setCurrentConversation(bob)
  for (let i = 0; i < 2; i++) await store.loadConversationHistoryMessages()
  expect(uids()).toEqual(held.bob)
})

test('an answer for a conversation that was left changes nothing', async () => {
  answers = []
  void store.setCurrentConversation(bob)
  void store.setCurrentConversation(crew)
  const [forBob, forCrew] = answers
  forCrew()
  forBob()
  await frame()
  expect(uids()).toEqual([4])
})

test('what comes in while a page is under way outlasts the page', async () => {
  answers = []
  void store.setCurrentConversation(bob)
  receive(bob, 5)
  held.bob = [1, 3, 5]
  im.notify('onDeleteMessage', '2')
  answers[0]()
  await frame()
  expect(uids()).toEqual([1, 3, 5])
})

test('older pages come until there are none', async () => {
  held.bob = Array.from({ length: 100 }, (_, i) => i + 1)
  await store.setCurrentConversation(bob)
  const first = uids()[0]
  const end = vi.fn()
  for (let i = 0; i < 5; i++) await store.loadConversationHistoryMessages(undefined, end)
  expect(first).toBeGreaterThan(1)
  expect(uids()).toEqual(held.bob)
  expect(end).toHaveBeenCalledWith(false)
})

test.each([
  ['is filled for whoever reads further up', false, 1, true],
  ['is left out for whoever sees the end', true, 1000, true],
  ['is left out in a chat that was opened since', true, 1000, false],
])('what was missed without a connection %s', async (_what, endInView, oldest, isOpen) => {
  if (isOpen) await store.setCurrentConversation(bob)
  im.notify('onConnectionStatusChange', -1)
  await store.setCurrentConversation(bob)
  store.setShouldAutoScrollToBottom(endInView)
  const missed = Array.from({ length: 700 }, (_, i) => 1000 + i)
  held.bob.push(...missed)
  im.notify('onConnectionStatusChange', CONNECTED)
  receive(bob, 2000)
  await frame()
  expect(uids()[0] >= oldest).toBe(true)
  expect(uids()).toEqual(held.bob.filter((uid) => uid >= uids()[0]))
})

test('what others wrote stands above all that was written without a connection', async () => {
  const unsent = Array.from({ length: 60 }, (_, i) => UNSENT + i)
  held.bob.push(...unsent)
  await store.setCurrentConversation(bob)
  held.bob = [1, 2, 3, 4, ...unsent]
  im.notify('onReceiveMessage', [message(bob, 4)], false)
  await frame()
  expect(uids()).toEqual(held.bob)
})

test('who is there is asked again with each new connection', async () => {
  await store.setCurrentConversation(crew)
  im.notify('onConnectionStatusChange', -1)
  im.notify('onConnectionStatusChange', CONNECTED)
  expect(im.called('watchOnlineState')).toEqual(Array(2).fill([1, ['crew'], expect.anything()]))
})

test('the header says who is there now, and not when the last message came', async () => {
  const seen = (state: number) =>
    im.notify('onUserOnlineEvent', [
      { userId: 'bob', customState: 0, customText: '', states: [{ platform: 2, state, lastSeen: 0 }] },
    ])
  const header = () => store.getUserOnlineState('bob')
  seen(0)
  await store.setCurrentConversation(bob)
  expect(header()).toContain('在线')
  await store.setCurrentConversation(null)
  im.notify('onConnectionStatusChange', -1)
  im.notify('onConnectionStatusChange', CONNECTED)
  await store.setCurrentConversation(bob)
  expect(header()).toBe('')
})

test('waiting friend requests take the places of answered ones, until all are answered', () => {
  const requests = Array.from({ length: 30 }, (_, i) => ({
    target: `p${i}`,
    direction: 1,
    status: i < 25 ? 0 : 1,
    timestamp: i,
  }))
  const listed = () => {
    im.notify('onFriendRequestUpdate', [])
    vi.advanceTimersByTime(200)
    return store.state.contact.friendRequestList.map(({ target }) => target)
  }
  const asked = vi.spyOn(cvk, 'getIncommingFriendRequest').mockImplementation(() => [...requests] as never)
  onTestFinished(() => asked.mockRestore())
  const newest = (from: number, length: number) => Array.from({ length }, (_, i) => `p${from - i}`)
  expect(listed()).toEqual(newest(24, 20))
  for (const request of requests.slice(5)) request.status = 1
  expect(listed()).toEqual([...newest(29, 15), ...newest(4, 5)])
})

test('a room shows what was said in it without a hole, however early the next words come', async () => {
  const room = new Conversation(2, 'room')
  const from = (first: number) => Array.from({ length: 100 }, (_, i) => first + i)
  held.room = from(1)
  await store.setCurrentConversation(room)
  receive(room, 300)
  held.room = from(201)
  joined()
  await frame()
  expect(uids()).toEqual(held.room.slice(-uids().length))
})

test('a new name shows everywhere', async () => {
  await store.setCurrentConversation(bob)
  name = '鲍勃'
  im.notify('onUserInfoUpdate', [{ uid: 'bob' }])
  await frame()
  const { currentConversationMessageList, currentConversationInfo } = store.state.conversation
  expect(currentConversationMessageList[0]._from._displayName).toBe('鲍勃bob')
  expect(currentConversationInfo?.conversation._target._displayName).toBe('鲍勃bob')
  for (const row of rows()) expect(row.lastMessage?._from._displayName).toBe('鲍勃bob')
})

test('a notice names people as the phone knows them now, also others than its sender', async () => {
  const notice = new Message(crew, new KickoffGroupMemberVisibleNotification('ann', ['eve']))
  const words = computed(() => notice.messageContent.digest(notice).replace(/[\u2066-\u2069]/g, ''))
  name = '用户'
  expect(words.value).toBe('用户ann把  用户eve 移除了群组')
  name = '名'
  im.notify('onUserInfoUpdate', [{ uid: 'eve' }])
  await frame()
  expect(words.value).toBe('名ann把  名eve 移除了群组')
})

test('a change at the end moves nobody who reads further up', async () => {
  held.bob = Array.from({ length: 300 }, (_, i) => i + 1)
  await store.setCurrentConversation(bob)
  for (let i = 0; i < 3; i++) await store.loadConversationHistoryMessages()
  store.setShouldAutoScrollToBottom(false)
  const loaded = uids()
  // deleted ones leave fewer at hand
  atHand = 15
  held.bob.pop()
  store.clearConversationUnreadStatus(bob)
  await frame()
  expect(uids()).toEqual(loaded.slice(0, -1))
})

test('who sends something while reading further up is taken to it', async () => {
  await store.setCurrentConversation(bob)
  store.setShouldAutoScrollToBottom(false)
  im.notify('onSendPrepare', JSON.stringify(message(crew, 7, { direction: 0 })), 0)
  expect(store.state.conversation.shouldAutoScrollToBottom).toBe(false)
  im.notify('onSendPrepare', JSON.stringify(message(bob, 8, { direction: 0 })), 0)
  expect(store.state.conversation.shouldAutoScrollToBottom).toBe(true)
})

test('cleared messages leave the screen', async () => {
  await store.setCurrentConversation(bob)
  held.bob = []
  clearedUid = 3
  store.clearMessagesByTime(bob, 3)
  await frame()
  expect(uids()).toEqual([])
})

test('what another phone has cleared leaves the screen, though newer messages are there', async () => {
  held.bob = Array.from({ length: 60 }, (_, i) => i + 1)
  await store.setCurrentConversation(bob)
  await store.loadConversationHistoryMessages()
  clearedUid = 10
  held.bob = held.bob.slice(10)
  im.notify('onSettingUpdate')
  await frame()
  expect(uids()).toEqual(held.bob)
})

test('what is recalled or deleted is picked no more', async () => {
  await store.setCurrentConversation(bob)
  const [first, second, third] = store.state.conversation.currentConversationMessageList
  store.toggleMessageMultiSelection(first)
  for (const one of [second!, third!]) store.selectOrDeselectMessage(one)
  im.notify('onRecallMessage', 'bob', '1')
  im.notify('onDeleteMessage', '3')
  expect(store.state.pick.messages.map(({ messageId }) => messageId)).toEqual([2])
})

test('what is recalled can’t be read in the answer to it', async () => {
  await store.setCurrentConversation(bob)
  const read = vi.spyOn(cvk, 'getMessageByUid')
  onTestFinished(() => read.mockRestore())
  const says = (words: string) => new Message(bob, new TextMessageContent(words))
  for (const words of ['暗号是 4711', '撤回了一条消息']) {
    read.mockReturnValue(Object.assign(says(words), { messageId: 1, messageUid: Long.ONE }))
    if (words.startsWith('暗号')) store.quoteMessage(store.getMessageByUid('1'))
  }
  im.notify('onRecallMessage', 'bob', '1')
  const { quotedMessage } = store.state.conversation
  expect(quotedMessage!.messageContent.digest(quotedMessage!)).toBe('撤回了一条消息')
})

test('leaving one group closes no other chat', async () => {
  await store.setCurrentConversation(bob)
  const dismissed = {
    type: MessageContentType.DismissGroup_Notification,
    binaryContent: cvk.utf8_to_b64(JSON.stringify({ g: 'crew', o: 'bob' })),
  }
  const notify = (conversation: Conversation) =>
    im.notify('onReceiveMessage', [message(conversation, 9, { content: dismissed })], false)
  notify(crew)
  expect(store.state.conversation.currentConversationInfo?.conversation.target).toBe('bob')
  await store.setCurrentConversation(crew)
  notify(crew)
  expect(store.state.conversation.currentConversationInfo).toBeNull()
})

test('the list as last known shows before there is a connection', async () => {
  receive(bob, 5)
  await vi.advanceTimersByTimeAsync(1200)
  await vi.dynamicImportSettled()
  im.notify('onConnectionStatusChange', -1)
  const picture = cacheManager.getItem('conversation_picture~')
  session.end('unauthorized')
  expect(rows()).toEqual([])
  // The end of a session leaves no message on the phone, that of the app does.
  cacheManager.setItem('userId', me.userId)
  expect(cacheManager.getItem('conversation_picture~')).toBeNull()
  cacheManager.setItem('conversation_picture~', picture)
  held = { bob: [], crew: [] }
  session.begin(me)
  expect(targets()).toEqual(['bob', 'crew'])
  const { lastMessage, conversation } = rows()[0]
  expect(lastMessage?.messageContent.digest(lastMessage)).toBe('5')
  expect(conversation.equal(bob)).toBe(true)
  expect(conversation._target._displayName).toBe('名bob')

  // a failed look-up is no empty list
  await store._loadDefaultConversationList()
  expect(targets()).toHaveLength(2)
})

test('what the phone knows is read before there is a connection, and once', async () => {
  session.end('unauthorized')
  im.notify('onConnectionStatusChange', -1)
  im.calls.length = 0
  session.begin(me)
  expect(rows()).toEqual([])
  isKnown = true
  im.notify('onConnectionStatusChange', 0)
  await frame()
  expect(targets()).toEqual(['crew', 'bob'])
  im.notify('onConnectionStatusChange', CONNECTED)
  await frame()
  expect(im.called('getConversationInfos')).toHaveLength(1)
})

test('an account that was closed on another phone leaves nothing on this one', () => {
  cacheManager.setItem('draft', 'half a sentence')
  im.notify('onConnectionStatusChange', -3)
  session.begin(me)
  expect(cacheManager.getItem('draft')).toBeNull()
})

test.each<[string, () => void]>([
  ['signing out', () => session.end('signed-out')],
  ['being kicked off', () => im.notify('onConnectionStatusChange', -7)],
  ['a refusal', () => im.notify('onConnectionStatusChange', -5)],
  ['closing the account', () => session.end('closed')],
  [
    'another user',
    () => {
      session.begin({ userId: 'eve', token: 't', imToken: 'i' })
      im.notify('onConnectionStatusChange', 0)
    },
  ],
])('%s leaves nothing of the user', async (_why, end) => {
  await store.setCurrentConversation(bob)
  store.quoteMessage(store.state.conversation.currentConversationMessageList[0])
  receive(crew, 6)
  end()
  receive(bob, 7)
  await frame()
  const { conversation, contact, search, pick } = store.state
  for (const branch of [conversation, contact, search, pick]) {
    for (const value of Object.values(branch)) {
      if (value && typeof value === 'object') expect(Object.keys(value)).toEqual([])
    }
  }
})
