/*
 * Drives the notification handlers through a double of the IM module: a test fires `im.notify`
 * with a name and values, then looks at what comes out of `cvk.eventEmitter`. Each test starts
 * with a new double, no listeners and connection status 0, so one that needs news from the server
 * first notifies status 1. Listeners added by `listen` write to the shared `heard` mock, the event
 * name ahead of the values, so that one call list shows which events came and in what order.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import {
  type ClientEvents,
  cvk,
  EventType,
  type Message,
  MarkUnreadMessageContent,
  TextMessageContent,
} from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'

let im: ReturnType<typeof installImDouble>
const heard = vi.fn<(...values: any[]) => void>()

const conversation = { type: 0, target: 'lin', line: 0 }
const text = (messageUid: number, words: string) => ({
  conversation,
  messageId: messageUid,
  messageUid: String(messageUid),
  from: 'lin',
  timestamp: 1,
  content: new TextMessageContent(words).encode(),
})

function listen(...events: (keyof ClientEvents)[]) {
  for (const event of events) cvk.eventEmitter.on(event, (...values) => heard(event, ...values))
}

beforeEach(() => {
  im = installImDouble({ getUserId: () => 'me', getConversationInfo: () => ({ conversation }) })
  // cvk outlives the single test, so it is initialised once, while the double behind it is
  // replaced each time.
  if (!cvk.isInitialized) cvk.init()
  for (const event of Object.values(EventType)) cvk.eventEmitter.off(event)
  heard.mockReset()
  // The status is kept outside the tests, so one that ended connected would otherwise leave the
  // next one connected.
  im.notify('onConnectionStatusChange', 0)
  cvk.connect('me', 'token')
})

it("shows what one did oneself without a connection, and the server's news only with one", () => {
  const { SendMessage, ReceiveMessage, RecallMessage, DeleteMessage, ConversationInfoUpdate } = EventType
  listen(SendMessage, ReceiveMessage, RecallMessage, DeleteMessage, ConversationInfoUpdate)
  const names = () => heard.mock.calls.map(([name]) => name)

  // None of these three counts as connected. In each round message 1 and its recall are dropped,
  // while sending, deleting and clearing give one event each, in the order of the calls.
  for (const status of [0, 2, -1]) {
    heard.mockClear()
    im.notify('onConnectionStatusChange', status)
    im.notify('onReceiveMessage', [text(1, '早')], false)
    im.notify('onRecallMessage', 'lin', '1')
    im.notify('onSendPrepare', text(2, '在路上'), 0)
    cvk.deleteMessage(2)
    cvk.clearConversationUnreadStatus(text(1, '').conversation as any)
    expect(names()).toEqual([SendMessage, DeleteMessage, ConversationInfoUpdate])
  }

  heard.mockClear()
  // The status comes as text here and must still count as connected.
  im.notify('onConnectionStatusChange', '1')
  im.notify('onReceiveMessage', [text(1, '早')], false)
  im.notify('onRecallMessage', 'lin', '1')
  expect(names()).toEqual([ReceiveMessage, RecallMessage])
})

it('finds the gate open in the event that announces the connection', () => {
  // Notifies again while the status event is still being raised. SettingUpdate gets through only
  // if the new status was stored before listeners were told of it.
  cvk.eventEmitter.on(EventType.ConnectionStatusChanged, () => im.notify('onSettingUpdate'))
  listen(EventType.SettingUpdate)
  im.notify('onConnectionStatusChange', 1)
  expect(heard).toHaveBeenCalledOnce()
})

it('delivers a batch although one message and one listener are faulty', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  im.notify('onConnectionStatusChange', 1)
  // Registered ahead of `heard`, so it throws first; the second listener and the later messages
  // must still get their turn.
  cvk.eventEmitter.on(EventType.ReceiveMessage, () => {
    throw new Error('faulty listener')
  })
  listen(EventType.ReceiveMessage)
  // Message 2 lacks its conversation and message 3 has an object for a uid. Both are left out, so
  // of 1 to 4 only the first and the last are told.
  const nameless = { ...text(2, ''), conversation: undefined }
  const unreadable = { ...text(3, ''), messageUid: {} }
  im.notify('onReceiveMessage', [text(1, '一'), nameless, unreadable, text(4, '四')], true)
  expect(heard.mock.calls.map(([, message, more]) => [message.messageContent.content, more])).toEqual([
    ['一', true],
    ['四', true],
  ])
})

it('survives a notification that is no JSON, and ignores unknown ones', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  im.notify('onConnectionStatusChange', 1)
  listen(EventType.UserInfosUpdate)
  // '{' makes JSON.parse throw, and onTrafficData has no handler. The valid notification after
  // them shows that neither stops what follows.
  im.notify('onUserInfoUpdate', '{')
  im.notify('onTrafficData', 1, 2)
  im.notify('onUserInfoUpdate', [{ uid: 'lin', displayName: '林' }])
  expect(heard.mock.calls).toEqual([[EventType.UserInfosUpdate, [expect.objectContaining({ portrait: '' })]]])
})

it("marks a conversation unread when another of one's phones did, before telling", () => {
  im.notify('onConnectionStatusChange', 1)
  // This is 2^53 + 1, which a number can't hold: a uid that had been one on the way would end in
  // 992.
  const uid = '9007199254740993'
  const content = Object.assign(new MarkUnreadMessageContent(uid), { timestamp: 5 }).encode()
  // Notes how many native calls had been made when the event came; 1 proves that the mark was set
  // first.
  cvk.eventEmitter.on(EventType.ReceiveMessage, (message: Message) =>
    heard(message.from, im.called('setLastReceivedMessageUnRead').length),
  )
  im.notify('onReceiveMessage', [{ ...text(1, ''), from: 'me', content }], false)
  expect(heard).toHaveBeenCalledWith('me', 1)
  expect(im.called('setLastReceivedMessageUnRead')[0].slice(1)).toEqual([uid, '5'])
})

it('reads the other notifications into records', () => {
  im.notify('onConnectionStatusChange', 1)
  listen(
    EventType.MessageRead,
    EventType.MessageReceived,
    EventType.UserOnlineEvent,
    EventType.GroupMembersUpdate,
  )
  listen(EventType.FriendRequestUpdate, EventType.ChannelInfosUpdate)
  im.notify('onMessageRead', [{ userId: 'lin', conversationType: 1, target: 'g', line: 0, readDt: 7 }])
  im.notify('onMessageDelivered', [{ key: 'lin', value: 8 }])
  im.notify('onUserOnlineEvent', [
    {
      userId: 'lin',
      customState: 0,
      customText: '',
      states: [{ platform: 1, state: 0, lastSeen: '9' }],
      clientStates: [],
    },
  ])
  // One more than two full batches of 2000, so the user records are asked for in lots of 2000,
  // 2000 and 1.
  im.notify(
    'onGroupMembersUpdate',
    'g',
    Array.from({ length: 4001 }, (_, i) => ({ memberId: `u${i}` })),
  )
  // Sent without a list, which the handler must read as an empty one.
  im.notify('onFriendRequestUpdate')
  im.notify('onChannelInfoUpdate', ['news'])

  // Relies on one call per notification, in the order fired above; the event name in front is
  // dropped.
  const [read, received, online, members, requests, channels] = heard.mock.calls.map(
    ([, ...values]) => values,
  )
  expect(read[0][0]).toMatchObject({ userId: 'lin', readTime: 7, conversation: { type: 1, target: 'g' } })
  expect(received[0].get('lin')).toBe(8)
  expect(online[0][0].desc()).toBe('iOS 在线')
  expect(members[1]).toHaveLength(4001)
  expect(im.called('getUserInfos').map(([ids]) => (ids as string[]).length)).toEqual([2000, 2000, 1])
  expect(requests[0]).toEqual([])
  expect(channels[0][0].name).toBe('<news>')
})
