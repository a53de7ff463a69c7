/*
 * Checks the calls from cvk to the IM module in both directions, with a double in its place: which
 * native function is asked with which arguments, and what callers get from the answer. An answer
 * is either returned or handed to a callback, and a test gives the double an implementation where
 * the answer matters. Where it gives none, the missing answer is itself the case under test, as
 * with the placeholders for unknown groups and channels. Conversations and contents go out as JSON
 * text, uids as decimal text.
 */
import { expect, it, vi } from 'vitest'
import {
  Conversation,
  cvk,
  DismissGroupNotification,
  EventType,
  type Message,
  TextMessageContent,
  toLong,
} from '@/cvk'
import { installImDouble } from '@/native/im/testDouble'

const lin = new Conversation(0, 'lin')
const asJson = JSON.stringify(lin)
/**
 * 2^53 + 1 can't be held by a number, so the rows that use it show that no digit is lost on the
 * way.
 */
const big = '9007199254740993'
const stored = (messageId: number) => ({
  conversation: lin,
  messageId,
  messageUid: messageId,
  content: new TextMessageContent(`${messageId}`).encode(),
})
const idsOf = (messages: Message[]) => messages.map(({ messageId }) => messageId)

type Call = () => unknown

// Each row has the native function, the call and the one argument list it must lead to; a second
// native call would fail the row too. The spread copy of a Long has lost its prototype and must
// still become the same text. Left-out optional values go out as filled-in defaults: a missing
// notification as '""', missing texts as '', missing lines as [0].
it.each<[string, Call, unknown[]]>([
  ['getMessages', () => cvk.getMessages(lin), [asJson, [], 0, true, 20, '']],
  ['getMessageByUid', () => cvk.getMessageByUid(toLong(big)), [big]],
  ['getMessageByUid', () => cvk.getMessageByUid({ ...toLong(big) }), [big]],
  [
    'getRemoteMessages',
    () => cvk.loadRemoteConversationMessages(lin, [], toLong(big), 20),
    [asJson, big, 20, []],
  ],
  ['searchFiles', () => cvk.searchFiles('报告', null, '', 0, 20), ['报告', '', '', '0', 20]],
  ['searchConversation', () => cvk.searchConversation('早'), ['早', [0, 1, 2], [0, 1, 2]]],
  ['setLastReceivedMessageUnRead', () => cvk.markConversationAsUnread(lin, true), [asJson, '0', '0']],
  ['handleFriendRequest', () => cvk.handleFriendRequest('lin', true), ['lin', true, '']],
  ['dismissGroup', () => cvk.dismissGroup('g'), ['g', [0], '""']],
  [
    'dismissGroup',
    () => cvk.dismissGroup('g', [1], new DismissGroupNotification('me')),
    ['g', [1], JSON.stringify(new DismissGroupNotification('me').encode())],
  ],
  [
    'createGroup',
    () => cvk.createGroup(null, 2, '周末', null, null, ['lin']),
    ['', 2, '周末', '', '', ['lin', 'me'], '', [0], '""'],
  ],
  [
    'updateMessage',
    () => cvk.updateMessageContent(5, new TextMessageContent('改')),
    [5, JSON.stringify(new TextMessageContent('改').encode())],
  ],
  ['getUserSetting', () => cvk.isNotInterested('lin'), ['not_interested', 'lin']],
  ['setUserSetting', () => cvk.setHiddenGroupMemberName('g', true), [5, 'g', '1']],
])('asks the module: %s', (name, call, args) => {
  const im = installImDouble()
  // Sets the user id that createGroup adds to the members: ['lin'] goes out as ['lin', 'me'].
  cvk.connect('me', 'token')
  call()
  expect(im.called(name as 'getMessages')).toEqual([args])
})

it('leaves out the messages of a list that cannot be read', () => {
  // An empty target makes the message unreadable, whether the list is returned or handed to a
  // callback.
  const nameless = { ...stored(2), conversation: { type: 0, target: '' } }
  installImDouble({
    getMessages: () => [stored(1), nameless, stored(3)],
    // The sixth argument is the success callback. Calling it at once lets the test read the result
    // without waiting.
    getMessagesV2: (...args) => args[5]([stored(4), nameless]),
  })
  expect(idsOf(cvk.getMessages(lin))).toEqual([1, 3])
  const success = vi.fn()
  void cvk.getMessagesV2(lin, 0, true, 20, '', success)
  expect(idsOf(success.mock.calls[0][0])).toEqual([4])
})

it('gives placeholders for what the module does not know, and asks nothing for nobody', () => {
  const im = installImDouble({
    getUserInfo: (id) => (id === 'lin' ? { uid: 'lin', displayName: '林' } : undefined),
  })
  expect(cvk.getUserInfo('lin')).toMatchObject({ displayName: '林', portrait: '' })
  expect(cvk.getUserInfo('who')).toMatchObject({ uid: 'who', displayName: '用户' })
  expect(cvk.getUserInfo('')).toMatchObject({ uid: '', displayName: '用户' })
  expect(cvk.getUserInfos([])).toEqual([])
  // Three lookups but two native calls, because the empty id is answered without asking.
  expect(im.called('getUserInfo')).toHaveLength(2)
  expect(im.called('getUserInfos')).toEqual([])
  expect(cvk.getGroupInfo('g')).toMatchObject({ target: 'g', name: '群聊', portrait: null })
  expect(cvk.getChannelInfo('news')).toMatchObject({ channelId: 'news', name: '<news>' })
  // A member who isn't known gives null, unlike users, groups and channels, which give
  // placeholders.
  expect(cvk.getGroupMember('g', 'who')).toBeNull()
  expect(cvk.getConversationList([0], [0])).toEqual([])
})

it('tells of a changed conversation before the caller hears that it worked', () => {
  // Plays the draft stored in the module, so that the conversation read after a change shows the
  // new text.
  let draft = ''
  const im = installImDouble({
    getConversationInfo: () => ({ conversation: lin, isTop: 1, draft }),
    setConversationTop: (_conversation, _top, success) => success(),
    setConversationDraft: (_conversation, text) => void (draft = text),
    // With false the module says that nothing changed, so marking as unread must raise no event
    // below.
    setLastReceivedMessageUnRead: () => false,
  })
  cvk.connect('me', 'token')
  const heard: unknown[] = []
  cvk.eventEmitter.on(EventType.ConversationInfoUpdate, (info) => heard.push([info.top, info.draft]))

  void cvk.setConversationTop(lin, true, () => heard.push('done'))
  expect(heard).toEqual([[1, ''], 'done'])
  expect(cvk.getConversationTop(lin)).toBe(true)

  cvk.setConversationDraft(lin, '明天')
  // The same text again must lead to neither a second native call nor a second event.
  cvk.setConversationDraft(lin, '明天')
  cvk.markConversationAsUnread(lin)
  expect(im.called('setConversationDraft')).toHaveLength(1)
  // The first two entries were checked above; splice returns what came after them.
  expect(heard.splice(2)).toEqual([[1, '明天']])
})

it('answers a request about a meeting with its code and value', () => {
  // Used up in turn: the first request succeeds with 'ok', the second fails with 7.
  const answers = [{ success: 'ok' }, { failure: 7 }]
  const im = installImDouble({
    sendConferenceRequest(...args) {
      const { success, failure } = answers.shift()!
      if (success) args[4](success)
      else args[5](failure)
    },
  })
  const answered = vi.fn()
  cvk.sendConferenceRequest(9, 'room', 'mute', '{}', answered)
  cvk.sendConferenceRequestEx(9, 'room', 'mute', '{}', true, answered)
  // A success is answered with code 0 and the value, a failure with its code alone.
  expect(answered.mock.calls).toEqual([[0, 'ok'], [7]])
  // The number 9 goes out as text, and the last argument is false unless the Ex variant is given
  // true.
  expect(im.called('sendConferenceRequest').map((args) => [args[0], args.at(-1)])).toEqual([
    ['9', false],
    ['9', true],
  ])
})

it('sends every field of a changed profile, and stops at the first that is refused', () => {
  // Looked up at each call, so adding a type later changes how the same double answers.
  const refused = new Set<number>()
  const im = installImDouble({
    modifyMyInfo: (type, _value, success, failure) => (refused.has(type) ? failure(7) : success()),
  })
  const success = vi.fn()
  const failure = vi.fn()
  const entries = [0, 1, 2].map((type) => ({ type, value: `${type}` }))
  void cvk.modifyMyInfo(entries, success, failure)
  // The double answers at once, so the whole chain has run by the time modifyMyInfo returns.
  expect(im.called('modifyMyInfo')).toEqual([
    [0, '0'],
    [1, '1'],
    [2, '2'],
  ])
  expect(success).toHaveBeenCalledOnce()

  refused.add(1)
  void cvk.modifyMyInfo(entries, success, failure)
  // Three calls from the first round, then types 0 and 1. Type 2 isn't sent once 1 is refused, and
  // `success` keeps its single call from before.
  expect(im.called('modifyMyInfo')).toHaveLength(5)
  expect(success).toHaveBeenCalledOnce()
  expect(failure.mock.calls).toEqual([[7]])
})
