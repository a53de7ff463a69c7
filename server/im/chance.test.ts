// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { Config } from '@/base/config'
import { type KeyValueStore, memoryStore } from '@/base/platformStore'
import { session } from '@/base/session'
import { Conversation, cvk, messageConfig } from '@/cvk'
import { nativeEvents } from '@/host/events'
import { registerNativeModule } from '@/host/nativeModules'
import { nativeClient } from '@/native/im/nativeClient'
import { store } from '@/store'
import { nodePhone } from '../../tools/nodePhone'
import { numbers } from './testNumbers'
import { testPhones } from './testPhones'
import { testServer } from './testServer'

vi.mock('@/host/http', () => ({ request: () => new Promise(() => {}), uploadFile: vi.fn() }))

type Phone = ReturnType<typeof nodePhone>
type Key = { type: number; target: string; line: number }

let phones: Awaited<ReturnType<typeof testPhones>>
afterEach(() => {
  session.end('unauthorized')
  phones.close()
})

function opened(userId: string, storage = memoryStore()) {
  const phone = phones.phone(userId, { storage })
  for (const { type, flag } of messageConfig.MessageContents) phone.registerMessageFlag(type, flag)
  return phone
}

/** The app on the phone of "me", which goes on from what it has stored. */
function started(storage: KeyValueStore) {
  const phone = nodePhone({ storage }, (args) => nativeEvents.emit('cvk-event', { args }))
  registerNativeModule('im-client', nativeClient(phone))
  cvk.init()
  session.begin({ userId: 'me', token: 'me', imToken: 'me' })
  return phone
}
const connected = (all: Phone[]) =>
  vi.waitFor(() => {
    for (const phone of all) phone.comeBack()
    expect(all.map((phone) => phone.getConnectionStatus())).toEqual(all.map(() => 1))
  })

let said = 0
function say(phone: Phone, to: Key) {
  const text = { type: 1, searchableContent: `${++said}` }
  const sent = phone.sendMessage(to, text, [], 0, vi.fn(), vi.fn())
  sent.catch(() => {})
}
const newest = (phone: Phone, to: Key) => phone.getMessages(to, [], 0, true, 20, '').at(-1)

type Act = (phone: Phone, to: Key) => unknown

/** What happens on any phone. The more often something stands here, the more often it is done. */
const everywhere: Act[] = [
  say,
  say,
  say,
  (phone, to) => Array.from({ length: 30 }, () => say(phone, to)),
  (phone) => phone.cut(),
  (phone) => phone.comeBack(),
  (phone) => phone.comeBack(),
]

/** What also happens on phones without the app: there it does this through its own client, and hears of it. */
const elsewhere: Act[] = [
  ...everywhere,
  (phone, to) => phone.recall(newest(phone, to)?.messageUid ?? '0').catch(() => {}),
  (phone, to) => phone.deleteMessage(newest(phone, to)?.messageId ?? 0),
  (phone, to) => phone.clearUnreadStatus(to),
  (phone, to) => phone.setLastReceivedMessageUnRead(to, '0'),
  (phone, to) => phone.setConversationTop(to, said % 2),
  (phone, to) => phone.setConversationDraft(to, `${said}`),
  (phone, to) => said % 5 || phone.clearMessages(to),
  (phone) => phone.setBlackList('me', said % 2 === 0).catch(() => {}),
]

/** What the user does in the app. */
const looks: ((at: Key) => unknown)[] = [
  ({ type, target }) => store.setCurrentConversation(new Conversation(type, target)),
  () => store.loadConversationHistoryMessages(),
  () => store.setShouldAutoScrollToBottom(said % 2 === 0),
  ({ type, target }) => store.removeConversation(new Conversation(type, target)),
]

interface Row {
  conversation: Key
  unreadCount: object
  lastMessage?: { messageUid: unknown } | null
  draft: string
}
const row = ({ conversation, unreadCount, lastMessage, draft }: Row) =>
  JSON.stringify([conversation.target, unreadCount, `${lastMessage?.messageUid}`, draft])

/** `ROUNDS=300 npx vitest run server/im/chance.test.ts` plays for longer. */
const seeds = Array.from({ length: Number(process.env.ROUNDS ?? 3) }, (_, i) => i + 1)

test.each(seeds)('whatever happens, the app shows in the end what a new phone knows (%i)', async (seed) => {
  const number = numbers(seed)
  const one = <T>(list: T[]) => list[Math.floor(number() * list.length)]!
  const { im } = testServer('me', 'an', 'bo')
  phones = await testPhones(im)
  const group = im.act('me').createGroup('', 2, '周末', '', '', ['an', 'bo'], '')
  const chats = (userId: string): Key[] => [
    ...['me', 'an', 'bo'].filter((id) => id !== userId).map((target) => ({ type: 0, target, line: 0 })),
    { type: 1, target: group, line: 0 },
  ]

  Config.IM_SERVER_HOST = phones.host
  const stores = Array.from({ length: 4 }, memoryStore)
  const start = (i: number) => (i ? opened(['', 'me', 'an', 'bo'][i]!, stores[i]) : started(stores[0]!))
  const all = stores.map((_, i) => start(i))
  await connected(all)

  for (let n = 0; n < 300; n++) {
    const phone = one(all)
    const to = one(chats(phone.getUserId()))
    void one(phone === all[0] ? everywhere : elsewhere)(phone, to)
    if (number() < 0.1) phone.leave()
    if (number() < 0.05) {
      const i = all.indexOf(phone)
      phone.close()
      if (!i) session.end('unauthorized')
      all[i] = start(i)
    }
    if (number() < 0.2) void one(looks)(one(chats('me')))
    if (number() < 0.2) await new Promise((done) => setTimeout(done, number() * 10))
  }
  await connected(all)
  // The list shows what couldn't be sent, too, where nothing came after it.
  for (const from of ['an', 'bo']) im.send(from, { type: 0, target: 'me', line: 0 }, { type: 1 })

  const fresh = opened('me')
  await connected([fresh])
  const { conversation } = store.state
  await vi.waitFor(async () => {
    const expected = fresh.getConversationInfos([0, 1], [0])
    expect(conversation.conversationInfoList.map(row).sort()).toEqual(expected.map(row).sort())
    const open = conversation.currentConversationInfo?.conversation
    if (!open) return
    const known = (await fresh.getMessagesV2(open, 0, true, 200, '')).map(({ messageUid }) => messageUid)
    const uids = conversation.currentConversationMessageList.map(({ messageUid }) => `${messageUid}`)
    const shown = uids.filter((uid) => uid !== '-1')
    expect(shown.slice(-known.length)).toEqual(known.slice(-shown.length))
    expect(shown.length > 0 || !known.length).toBe(true)
  })

  for (const chat of chats('me')) {
    await store.setCurrentConversation(null)
    await store.setCurrentConversation(new Conversation(chat.type, chat.target))
    await readBack()
    const there = [...(await fresh.getMessagesV2(chat, 0, true, 2000, '')), ...refused(stores[0]!, chat)]
    const inTime = there.sort((a, b) => a.timestamp - b.timestamp).map(({ messageId }) => messageId)
    expect(conversation.currentConversationMessageList.map(({ messageId }) => messageId)).toEqual(inTime)
  }
})

async function readBack() {
  let isOver = false
  while (!isOver) await store.loadConversationHistoryMessages(undefined, () => (isOver = true))
}

/** What the phone keeps because the server wouldn't take it. */
const refused = (storage: KeyValueStore, { target }: Key) =>
  storage
    .keys()
    .filter((key) => key.startsWith('im-outbox'))
    .map((key) => JSON.parse(String(storage.get(key))))
    .filter((entry) => entry.op === 'sendMessage' && entry.refused && entry.args[0].target === target)
    .map(({ key, at }) => ({ messageId: key as number, timestamp: at as number }))

const [REFUSED, UNREAD] = [2, 5]
const an = { type: 0, target: 'an', line: 0 }

/** The app of "me", and what "an" says there, who has blocked them after the first three words. */
async function blocked() {
  const { im } = testServer('me', 'an')
  phones = await testPhones(im)
  Config.IM_SERVER_HOST = phones.host
  const phone = started(memoryStore())
  await connected([phone])
  const hear = (words: string, content = '') =>
    im.send('an', { ...an, target: 'me' }, { type: 1, searchableContent: words, content })
  const has = (status: number, count: number) =>
    vi.waitFor(() => {
      const all = phone.getMessages(an, [], 0, true, 99, '')
      expect(all.filter((message) => message.status === status)).toHaveLength(count)
    })
  texts(0, 3).forEach((words) => hear(words))
  await has(UNREAD, 3)
  im.act('an').setBlackList('me', true)
  said = 2
  return { phone, hear, has }
}

const texts = (from: number, to: number) => Array.from({ length: to - from }, (_, i) => `${from + i}`)
const shown = () =>
  store.state.conversation.currentConversationMessageList.map(({ content }) => content.searchableContent)

test('one reads back past all that was refused, and finds each message in its time', async () => {
  const { phone, hear, has } = await blocked()
  for (let i = 0; i < 45; i++) say(phone, an)
  await has(REFUSED, 45)
  texts(48, 73).forEach((words) => hear(words))
  await has(UNREAD, 28)
  await store.setCurrentConversation(new Conversation(0, 'an'))
  await readBack()
  expect(shown()).toEqual(texts(0, 73))
})

test('a long message that came while there was no line stands last, in the list and in the open chat', async () => {
  const { phone, hear, has } = await blocked()
  for (let i = 0; i < 20; i++) say(phone, an)
  await has(REFUSED, 20)
  await store.setCurrentConversation(new Conversation(0, 'an'))
  phone.cut()
  await vi.waitFor(() => expect(phone.getConnectionStatus()).toBe(-1))
  hear('23', 'long'.repeat(20_000))
  await connected([phone])
  await vi.waitFor(() => expect(shown()).toEqual(texts(0, 24)))
  const [row] = store.state.conversation.conversationInfoList
  expect(row!.lastMessage!.content.searchableContent).toBe('23')
})

test('a chat in which nobody else has written can’t be unread, and doesn’t say so for good', async () => {
  const { im } = testServer('me')
  phones = await testPhones(im)
  Config.IM_SERVER_HOST = phones.host
  const notes = { type: 0, target: 'me', line: 0 }
  for (const words of texts(0, 30)) im.send('me', notes, { type: 1, searchableContent: words })
  const phone = started(memoryStore())
  await connected([phone])
  const unread = () => store.state.conversation.conversationInfoList.map(({ _unread }) => _unread)
  await vi.waitFor(() => expect(unread()).toEqual([0]))
  store.markConversationAsUnread(new Conversation(0, 'me'))
  await vi.waitFor(() => expect(phone.told).toContainEqual(['onSettingUpdate']))
  await vi.waitFor(() => expect(unread()).toEqual([0]))
})
