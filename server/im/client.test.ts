import { expect, test, vi } from 'vitest'
import { Config } from '@/base/config'
import {
  type ClientEvents,
  Conversation,
  cvk,
  EventType,
  GroupType,
  type Message,
  TextMessageContent,
} from '@/cvk'
import { nativeEvents } from '@/host/events'
import { registerNativeModule } from '@/host/nativeModules'
import { nativeClient } from '@/native/im/nativeClient'
import { nodePhone } from '../../tools/nodePhone'
import { testPhones } from './testPhones'
import { testServer } from './testServer'

const lin = new Conversation(0, 'lin')
const me = { type: 0, target: 'me', line: 0 }
const text = ({ messageContent }: Message) => (messageContent as TextMessageContent).content

/** What an operation with callbacks brings. */
const outcome = <T>(ask: (success: (value: T) => void, failure: (code: number) => void) => void) =>
  new Promise<T>(ask)

test("the app's client works with the module and the server", async () => {
  const phones = await testPhones(testServer('me', 'lin').im)
  const peer = phones.phone('lin')
  const phone = nodePhone({}, (args) => nativeEvents.emit('cvk-event', { args }))
  registerNativeModule('im-client', nativeClient(phone))
  Config.IM_SERVER_HOST = phones.host

  const heard: unknown[][] = []
  const hear = (name: keyof ClientEvents, read: (...values: any[]) => unknown[]) =>
    cvk.eventEmitter.on(name, (...values) => heard.push([name, ...read(...values)]))
  cvk.init()
  hear(EventType.ReceiveMessage, (message) => [text(message)])
  hear(EventType.SendMessage, (message) => [text(message)])
  hear(EventType.RecallMessage, (operator, uid) => [operator, String(uid)])
  hear(EventType.MessageDeleted, (uid) => [String(uid)])
  hear(EventType.ConversationInfoUpdate, (info) => [info.unreadCount.unread])
  const next = async (...event: unknown[]) => {
    await vi.waitFor(() => expect(heard).toContainEqual(event))
    expect(heard.splice(0).filter((one) => String(one) === String(event))).toHaveLength(1)
  }

  cvk.connect('me', 'me')
  await vi.waitFor(() => expect(cvk.getConnectionStatus()).toBe(1))
  await outcome((ok, no) => cvk.sendFriendRequest('lin', '你好', '', ok, no))
  await peer.handleFriendRequest('me', true)
  await vi.waitFor(() => expect(cvk.isMyFriend('lin')).toBe(true))

  const send = (words: string) =>
    outcome((ok, no) =>
      cvk.sendConversationMessage(lin, new TextMessageContent(words), [], null, null, ok, no),
    )
  const receive = (words: string) =>
    peer.sendMessage(me, { ...new TextMessageContent(words).encode() }, [], 0, vi.fn(), vi.fn())

  const first = String(await send('早上好'))
  await next(EventType.SendMessage, '早上好')
  await receive('早！')
  await next(EventType.ReceiveMessage, '早！')
  cvk.clearConversationUnreadStatus(lin)
  await next(EventType.ConversationInfoUpdate, 0)
  expect(cvk.markConversationAsUnread(lin)).toBe(true)
  await next(EventType.ConversationInfoUpdate, 1)
  expect((await cvk.searchMessage(lin, '早')).map(text)).toEqual(['早上好', '早！'])
  expect(await cvk.searchConversation('早！')).toMatchObject([{ conversation: lin, matchCount: 1 }])

  await outcome((ok, no) => cvk.recallMessage(first, ok, no))
  await next(EventType.RecallMessage, 'me', first)
  expect(cvk.getMessageByUid(first)!.messageContent.digest(cvk.getMessageByUid(first)!)).toBe(
    '您撤回了一条消息',
  )

  phone.cut()
  await vi.waitFor(() => expect(cvk.getConnectionStatus()).not.toBe(1))
  const sending = send('没网也能写')
  await next(EventType.SendMessage, '没网也能写')
  await receive('在吗')
  await next(EventType.ReceiveMessage, '在吗')
  const second = String(await sending)
  await outcome((ok, no) => cvk.deleteRemoteMessageByUid(second, ok, no))
  await next(EventType.MessageDeleted, second)
  const page = await outcome<Message[]>((ok, no) => cvk.getMessagesV2(lin, 0, true, 1, '', ok, no))
  expect(page.map(text)).toEqual(['在吗'])

  const group = await outcome<string>((ok, no) =>
    cvk.createGroup(null, GroupType.Restricted, '周末', null, null, ['lin'], null, null, null, ok, no),
  )
  expect(cvk.getGroupMemberIds(group)).toEqual(['me', 'lin'])
  expect(cvk.getGroupMember(group, 'nobody')).toBeNull()
  const { portrait, ...known } = cvk.getGroupInfo(group)
  const shown = cvk.getGroupInfo(group)
  expect([portrait, known.name]).toEqual([expect.stringContaining('lin'), '周末'])
  await peer.modifyMyInfo(0, 'lulu')
  await vi.waitFor(() => expect(shown.portrait).toContain('lulu'))

  const club = new Conversation(1, group)
  const meantFor = () => cvk.getConversationInfo(club).lastMessage!.to
  const directed = outcome((ok, no) =>
    cvk.sendConversationMessage(club, new TextMessageContent('只给你'), ['lin'], null, null, ok, no),
  )
  expect(meantFor()).toEqual(['lin'])
  await directed
  expect(meantFor()).toEqual(['lin'])

  const arrived = (words: string) =>
    peer.told.some(([name, list]) => name === 'onReceiveMessage' && JSON.stringify(list).includes(words))
  phone.cut()
  void send('签退前写的')
  await cvk.disconnect(true)
  expect(cvk.getConversationList([0, 1], [0])).toEqual([])
  cvk.connect('me', 'me')
  await vi.waitFor(() => expect(arrived('签退前写的')).toBe(true))

  phone.cut()
  void send('注销前写的')
  await cvk.disconnect(true, true)
  cvk.connect('me', 'me')
  await vi.waitFor(() => expect(cvk.getConnectionStatus()).toBe(1))
  await send('重新开始')
  expect(arrived('注销前写的')).toBe(false)
  phones.close()
})
